import dayjs from 'dayjs'
import { inChina, now } from '@/common/dates'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { isMessagingBrowser } from '@/common/messaging_browser'
import type { CityRecord, Code } from '@/common/records'
import { plugins } from '@/screen_framework/plugins'
import { VumoEnv } from '@/vumo_framework/VumoEnv'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { MessagingAccount } from '../login/login_records'

const { YX_LOGIN_INFO, LOAD_CURRENT_CITY_INFO } = CACHE_CONSTANTS.STORAGE_CACHE

/** Messages that follow each other more closely stand under one time. */
const SAME_TIME = 360_000
const LARGEST_FILE = 7000
const LETTERS = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz'

const WEB_ADDRESS = new RegExp(
  String.raw`^((https?|ftps?)://)?(www|[a-zA-Z])(:\d+)?.[a-zA-Z\d.-]+` +
    String.raw`\.(com|edu|gov|mil|net|org|biz|info|name|museum|us|ca|uk|cn)(:\d+)*` +
    String.raw`(/($|[a-zA-Z\d.,;?'\\+&%$#=~_-]+))*$`,
)

const pick = (count: number) => LETTERS[Math.floor(Math.random() * count)]

/** Without a time it is now. */
const read = (time?: Code | null) => (Number(time) ? inChina(Number(time)) : now())
const isToday = (day: dayjs.Dayjs, today: dayjs.Dayjs) => day.isSame(today, 'day')
/** By the day of the month: the last day of a month is not the yesterday of the first. */
const isYesterday = (day: dayjs.Dayjs, today: dayjs.Dayjs) =>
  day.date() === today.date() - 1 && day.isSame(today, 'month')

/** What chats and other features need to know of times, addresses, files and the place they run in. */
export class IMUtilService {
  constructor(
    private readonly env: VumoEnv,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly caches: CacheServiceBus,
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {}

  /** The phone's own messaging: only with it can voices be heard and pictures be kept. */
  isDeviceAvailable() {
    const { IS_IN_DEVICE, PLATFORM } = this.env
    return !!IS_IN_DEVICE && !!plugins().NeteaseIMPlugin && ['android', 'ios'].includes(PLATFORM)
  }
  isWeiXin() {
    return isMessagingBrowser()
  }
  isZFB() {
    return /alipayclient/i.test(navigator.userAgent)
  }
  judgeIOSDevice() {
    return this.env.PLATFORM === 'ios'
  }

  /** Above a message. */
  formatCurDate(time?: Code | null) {
    const [day, today] = [read(time), now()]
    if (isToday(day, today)) return day.format('HH:mm')
    return day.format(isYesterday(day, today) ? '昨天 HH:mm' : 'M月D日 HH:mm')
  }
  /** Beside the last message of a chat. */
  formatSessionDate(time?: Code | null) {
    const [day, today] = [read(time), now()]
    if (day.year() !== today.year()) return day.format('YY/M/D')
    if (isToday(day, today)) return day.format('HH:mm')
    return isYesterday(day, today) ? '昨天' : day.format('M月D日')
  }
  /** Whether a message has a time of its own above it. */
  getShowTimeFlag(previous: number, time: number) {
    const apart = time - previous
    return apart > SAME_TIME || apart === 0
  }
  /** Of "YYYY-MM-DD HH:mm:ss". */
  getDateTime(text: string) {
    return dayjs(text, 'YYYY-MM-DD HH:mm:ss').toDate()
  }

  /** The whole text is a web address, as people write it. */
  urlValid(text?: string | null) {
    return WEB_ADDRESS.test(text ?? '')
  }

  /** Says why a picture can't be sent. */
  validSelectFile(file?: Pick<File, 'size'> | null) {
    if (!file) {
      const content = this.i18n.get('byq_chat.pleaseSelectFile', '图片选择出错，请重新选择')
      this.message.message({ content })
    } else if (Math.floor(file.size / 1024) > LARGEST_FILE) {
      const content = this.i18n.get('byq_chat.fileSizeNoMoreThan5', '图片过大（超过7M）,不允许发送！')
      this.message.broadcast({ content, duration: 2000 })
    } else return true
    return false
  }

  /** So many letters and digits, or without a length an id of 36 characters. */
  uuid(length?: number, radix = LETTERS.length) {
    if (length) return Array.from({ length }, () => pick(radix)).join('')
    return 'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (place) =>
      place === 'x' ? pick(16) : LETTERS[8 + Math.floor(Math.random() * 4)],
    )
  }

  getUserPosition() {
    const { PROVINCE_NAME, CITY_NAME, PLACE_NAME } =
      this.caches.getStorageCache().get<Partial<CityRecord>>(LOAD_CURRENT_CITY_INFO) ?? {}
    return PROVINCE_NAME ? [PROVINCE_NAME, CITY_NAME, PLACE_NAME].filter(Boolean).join('-') : ''
  }

  /** The account behind the name of another app: "app#account". */
  formatSessionId(id?: Code | null) {
    return String(id ?? '').replace(/.*#/, '')
  }
  /** How a doctor is reached who belongs to the doctors' app; the account alone where that app is not known. */
  getCrossApplicationId(account: string, onDone: (id: string) => void) {
    const storage = this.caches.getStorageCache()
    const stored = () => storage.get<MessagingAccount>(YX_LOGIN_INFO)
    const answer = (app?: string) => onDone(app ? `${app}#${account}` : account)
    if (stored()?.doctorAppId) return answer(stored()!.doctorAppId)
    const isSame = this.current.mark('user')
    let app: string | undefined
    this.http.connect<{ doctorAppId?: string } | null>({
      url: 'third:userManage/user/accountinfo/get/rl',
      params: { USER_ID: this.current.user.USER_ID },
      showLoading: false,
      refusal: 'NOTHING',
      onSuccess: ({ data }) => {
        app = data?.doctorAppId
        if (app && isSame() && stored()) storage.apply(YX_LOGIN_INFO, 'doctorAppId', app)
      },
      onSettled: () => answer(app),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    IMUtilService: IMUtilService
  }
}

VumoModule()
  .group('vumo.helvaran.imUtil.service')
  .type('service')
  .name('IMUtilService')
  .params([
    'VumoEnv',
    'VumoMessageService',
    'VumoI18nService',
    'CacheServiceBus',
    'HttpServiceBus',
    'Current',
  ])
  .action((...services) => new IMUtilService(...services))
  .build()
