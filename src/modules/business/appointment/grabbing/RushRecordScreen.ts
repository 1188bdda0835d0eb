import '@/common/Current'
import { LoadedRecord } from '@/common/LoadedRecord'
import { onBack } from '@/common/navigation'
import { textsOf } from '@/common/text'
import { decodeAddress } from '@/modules/business/login/launch_text'
import { injector } from '@/screen_framework/injector'
import { Scope } from '@/screen_framework/scope'
import '@/vumo_framework/VumoListenerRegister'
import '@/vumo_framework/VumoMessageService'
import '../../hospital/HospitalSwitchService'
import { forgetLaunch } from '../launched_booking'
import './AddClinicManagementService'
import { watchOneMore } from './one_more_watch'
import { kindOf, type RushDetail, type RushRecord } from './rush_record'

type State = 'rush_clinic_detail' | 'rush_clinic_success' | 'waiting_for_payment_detail'

/** One watch, as the server has it now. */
export abstract class RushRecordScreen extends Scope {
  readonly opened: { DOCTOR_INFO?: RushRecord }
  /** Absent until the hospital of a link is the current one. */
  detail: LoadedRecord<RushDetail> | null = null
  /** It is not to be had: the user has read why. */
  isElsewhere = false
  protected readonly router = injector.get('Router')
  protected readonly message = injector.get('VumoMessageService')
  private isOfLink = false

  constructor(private readonly state: State) {
    super()
    this.opened = this.router.opened(state)
    onBack(() => this.back())
    const listeners = injector.get('VumoListenerRegister')
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'both', action: () => this.enter() })
    listeners.regist({ when: 'BEFORE_LEAVE', action: () => this.leave() })
  }

  enter() {
    this.followLink()
    this.isElsewhere = false
    const { HOSPITAL_ID } = this.opened.DOCTOR_INFO ?? {}
    if (!this.isOfLink) return this.load()
    injector.get('HospitalSwitchService').openIn(
      HOSPITAL_ID,
      () => this.load(),
      () => (this.isElsewhere = true),
    )
  }

  /** The address that opened the app counts once. */
  private followLink() {
    const { wx_forward, hospitalID, rushId, addClinicType } = injector.get('Current').launch
    if (wx_forward !== this.state || !rushId || this.opened.DOCTOR_INFO) return
    this.isOfLink = true
    this.opened.DOCTOR_INFO = {
      HOSPITAL_ID: decodeAddress(hospitalID),
      RUSH_ID: decodeAddress(rushId),
      ADD_CLINIC_TYPE: decodeAddress(addClinicType),
    }
  }
  protected leave() {
    forgetLaunch(this.state)
  }

  /** How it stood before must not show: it may have been paid or booked meanwhile. */
  protected load() {
    if (this.detail) return this.detail.loadOther()
    this.detail = new LoadedRecord(
      'opened',
      (onReply, onError) => {
        const { DOCTOR_INFO } = this.opened
        if (!DOCTOR_INFO?.RUSH_ID) return onReply({ success: true, data: null })
        injector.get('AddClinicManagementService').getInfoByRushId(
          DOCTOR_INFO,
          (reply) => {
            if (onReply(reply) && reply.success && reply.data) this.follow(reply.data)
          },
          onError,
        )
      },
      { empty: textsOf('rush_clinic_detail')('none', '请在提醒与抢号记录中查看') },
    )
  }
  /** What the screen does with a fresh record. */
  protected follow(_record: RushDetail) {}

  /** Who is watched may be known from before; how it stands only the server knows. */
  get record(): RushDetail {
    const { HOSPITAL_ID, HOSPITAL_NAME, DEPT_CODE, DEPT_NAME, IS_ONLINE, ...known } =
      this.opened.DOCTOR_INFO ?? {}
    const { DOCTOR_CODE, DOCTOR_NAME, ADD_CLINIC_TYPE } = known
    return {
      ...{ HOSPITAL_ID, HOSPITAL_NAME, DEPT_CODE, DEPT_NAME, IS_ONLINE },
      ...{ DOCTOR_CODE, DOCTOR_NAME, ADD_CLINIC_TYPE },
      ...this.detail?.data,
    }
  }

  back() {
    this.router.returnTo('rush_clinic_record_list_new', { rush_type: kindOf(this.record) })
  }
  goToSeeDetail() {
    const { HOSPITAL_ID, REG_ID } = this.record
    this.router.go('appointment_regist_detil', {
      RECORD: { HOSPITAL_ID, REG_ID },
      ROUTE_STATE: this.state,
    })
  }
  goToRefund() {
    const { RUSH_TRADE_ORDER_NO: OUT_TRADE_NO, HOSPITAL_ID } = this.record
    this.router.go('refund_detail_new', { OUT_TRADE_NO, HOSPITAL_ID, RUSH_TYPE: 'rush' })
  }
  /** The old one stays as it is. */
  againRush() {
    const { TYPE: ADD_CLINIC_TYPE } = this.record
    watchOneMore(this, { ...this.record, RUSH_ID: undefined, ADD_CLINIC_TYPE })
  }
}
