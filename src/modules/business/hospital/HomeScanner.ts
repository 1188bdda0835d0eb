/*
 * Scans a code from the home tab and acts on its text. `goScan` picks the scanner that suits the
 * browser, and either one hands the text to `read`, which tells medicine codes from group
 * invitations and refuses the rest. Both accepted kinds pass through a filter chain first and
 * continue only in its callback.
 */
import '@/app/RouterConfig'
import { signedAddress } from '@/app/launch_link'
import { Current } from '@/common/Current'
import { isMessagingBrowser } from '@/common/messaging_browser'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { VumoScanService } from '@/vumo_framework/device/VumoScanService'
import { FilterChainInvoker } from '@/vumo_framework/FilterChainInvoker'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalService } from './HospitalService'

const HOME = 'home->MAIN_TAB'
const TOKEN = 'hospital_home'

/** Scans the codes that the app knows: medicine kept at a drugstore, and invitations to a patient group. */
export class HomeScanner extends Live {
  constructor(
    private readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly router: Router,
    private readonly filters: FilterChainInvoker,
    private readonly camera: VumoScanService,
    private readonly hospitals: HospitalService,
  ) {
    super()
  }

  goScan() {
    const read = (text: string) => this.read(text)
    if (isMessagingBrowser()) this.hospitals.scanCode(signedAddress(), read)
    else this.camera.scan(read, () => {})
  }

  private read(text: string) {
    // 'id=12&flag=drugstore' gives 'id=12' and 'flag=drugstore'. Without '&', or with nothing
    // after it, the text is tried as an invitation.
    const [first, second] = text.split('&')
    if (second) return this.fetchMedicine(first, second)
    const tid = invitationIn(text)
    if (!tid) return this.refuse()
    this.filters.invokeChain({ id: 'USER_LOGIN_FILTER', token: TOKEN, onFinash: () => this.join(tid) })
  }

  private fetchMedicine(first: string, second: string) {
    const open = () => {
      this.router.go(HOME)
      // Read inside the callback, because the patient may only have been chosen while the filters
      // ran.
      const patient = this.current.patient
      if (!patient.USER_VS_ID) return this.offerPatients()
      // The second part must match exactly and the first needs a value after '=': 'id=' is
      // refused.
      if (second !== 'flag=drugstore' || !first.split('=')[1]) return this.refuse()
      this.hospitals.getScanInfo({ phoneNum: patient.PHONE, patientName: patient.OFTEN_NAME }, () =>
        this.router.go('my_prescription'),
      )
    }
    const id = 'USER_LOGIN_AND_SELECT_CUSTOM_PATIENT_FILTER'
    this.filters.invokeChain({ id, token: TOKEN, onFinash: open })
  }

  private offerPatients() {
    this.message.confirm({
      title: this.i18n.get('doctor_info.message', '消息'),
      content: this.i18n.get('doctor_info.choosePatient', '您还没有选择就诊者，是否选择？'),
      okText: this.i18n.get('doctor_info.toChoose', '去选择'),
      // Declining leaves the user on the home tab, which `fetchMedicine` has already opened.
      onSelect: (isOk) => isOk && this.router.go('custom_patient'),
    })
  }

  private join(groupId: string) {
    this.router.go('group_details', { groupId })
  }

  private refuse() {
    this.message.broadcast({ content: this.i18n.get('regist.failScaner', '安全起见，不支持第三方链接!') })
  }
}

/** The group's id. */
function invitationIn(text: string): string | null {
  // Ordinary text makes `JSON.parse` throw; the null returned for it leads `read` to refuse the
  // code.
  try {
    const code = JSON.parse(text)
    // The text 'null' is valid JSON, hence the `?.`. A numeric tid such as 42 becomes '42', and an
    // empty one counts as no invitation.
    return code?.type === 'JOIN_GROUP' && code.tid ? String(code.tid) : null
  } catch {
    return null
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HomeScanner: HomeScanner
  }
}

// The names in `params` must keep the constructor's order, since `action` passes the services on
// by position.
VumoModule()
  .group('vumo.helvaran.hospital.home_scanner')
  .type('service')
  .name('HomeScanner')
  .params([
    'Current',
    'VumoMessageService',
    'VumoI18nService',
    'Router',
    'FilterChainInvoker',
    'VumoScanService',
    'HospitalService',
  ])
  .action((...services) => new HomeScanner(...services))
  .build()
