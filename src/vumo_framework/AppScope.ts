import { Scope } from '@/screen_framework/scope'

interface InnerSize {
  width: number
  height: number
}

/** The app-wide scope: the root of all others, whose fields every screen sees. */
export class AppScope extends Scope {
  VumoEnv: { innerSize: InnerSize; innerSizeSource: InnerSize } | null = null
  /** Class name of the language's look and feel. */
  lookAndFeel: string | null = null
  /** Tab and pull-to-refresh texts of the current language. */
  lang: Partial<Record<LangText, string>> = {}
  /** The role the account acts in. */
  ROLE_CODE: string | number | null = null
  /** The address that opened the app allows no other hospital. */
  isHospitalFixed = false
  hideRightMenu = false
  IS_SHELL_LOAD = false
  /** The tab bar's scope. */
  tabBar: (Scope & { loginState: string }) | null = null
  unreadImMessageCount = 0
  /** Another device or tab has taken the messaging account over: here nobody hears of new messages. */
  isMessagingElsewhere = false
  noticeNum = 0
  unreadMessageCount = 0
  localCityName = ''
  currentCityName = ''
  privateTheme: string | null = null
  /** Address of the page that a forced upgrade shows. */
  upgrade_page_src = ''
  searchCount?: string
  /** The agreement that an element asks for. */
  vumo_action_holder_confirm_message = ''

  openRightMenu: () => void = () => {}
  rightMenuGo: (state: string) => void = () => {}
  isShowClientPage: () => boolean = () => true
  /** Asked by the tap of an element that a hospital may hide, dim or guard: true when its action must not run. */
  VAH: (event: Event) => boolean = () => false
  /** Records what the user taps; elements marked for it reach it here by name. */
  OperationMonitor: { record(element: string, page?: string, immediate?: boolean): boolean } | null = null

  /** Sends an event to every scope. */
  call({ name, params }: { name: string; params?: unknown }) {
    this.$broadcast(name, params)
  }
  listen({ on, action }: { on: string; action: (data: never) => void }) {
    return this.$on(on, action)
  }
}

type LangText =
  | 'homeText'
  | 'serviceText'
  | 'recordText'
  | 'walletText'
  | 'centerText'
  | 'messageText'
  | 'pullingText'
  | 'refreshingText'

declare module '@/screen_framework/injector' {
  interface Injectables {
    AppScope: AppScope
  }
}
