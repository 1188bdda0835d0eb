import type { ServerResult } from '@/app/HttpServiceBusService'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

export interface CodeReply {
  /** "007": no SMS was sent, `secondsRange` is the time to wait. */
  SECURITY_CODE?: string
  secondsRange?: number
}

export interface AddedPatient {
  needAuth?: unknown
  msg?: string
  FLAG?: Code
  USER_VS_ID?: string
}

/** What the opener of the add-patient modal hands over, and the modal's requests and checks. */
export class AddCustomPatientService extends Live {
  /** What to refresh after an add: 1 the patient list, 3 the screen in `Restart`, 4 the patient picker. */
  Mark: Code = ''
  Restart?: { queryCustomPatient(userId: string): void }
  /** The phone that needs no code. */
  currentUserPhoneNum?: string
  isNeedMessageCode = false
  /** `voiceCode` 1: the next code comes by a call; `isCountdown` 1: its wait must start. */
  voiceCode: { voiceCode?: 0 | 1; isCountdown?: 0 | 1 } = {}

  sendRegCheckCodeActionC(
    _businessType: string,
    _hospitalId: string,
    _phone: string,
    _name: string,
    _onSent: (reply: ServerResult<CodeReply>) => void,
    _onFail?: () => void,
  ) {}
  addCustomPatient(
    _postdata: string,
    _hospitalId: string,
    _onReply: (reply: ServerResult<AddedPatient>) => void,
  ) {}
  /** Refreshes what `Mark` names. */
  goSource() {}

  validateNameView(_name?: string): boolean {
    return true
  }
  validatePhoneNum(_phone?: string): boolean {
    return true
  }
  getValiteCode(phone?: string) {
    return this.validatePhoneNum(phone)
  }
  isMobil(_phone: string): boolean {
    return true
  }
  validateLoginNum(_code?: string): boolean {
    return true
  }
  validateExce(_sex?: Code): boolean {
    return true
  }
  idNoCheck(_idNo: string): boolean {
    return true
  }
  get18Ic(idNo: string): string {
    return idNo
  }
  authIdNo(_idNo: string): boolean {
    return true
  }
  /** The birth date, "" when the number holds none; no value without a number. */
  convertIdNo(_idNo?: string): string | undefined {
    return undefined
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AddCustomPatientService: AddCustomPatientService
  }
}

VumoModule()
  .group('vumo.helvaran.center.add_custom_patient.service')
  .type('service')
  .name('AddCustomPatientService')
  .action(() => new AddCustomPatientService())
  .build()
