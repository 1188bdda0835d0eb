import { knownHospital } from '@/common/known_hospitals'
import { exact, money } from '@/common/money'
import { escapeMarkup, parsed, textsOf } from '@/common/text'
import { chargeLines } from '../../payment/extra_charge'
import type { ExtraCharge } from '../../payment/PayOrderController'
import type { ClinicBill, ClinicBillGroup, PaidRow } from './bills'
import type { ClinicPaymentReviseService } from './ClinicPaymentReviseService'
import { ToPayScreen } from './ToPayScreen'

/** What the two pages share on which a hospital's own bills are paid. */
export abstract class ReviseScreen extends ToPayScreen {
  protected abstract readonly state: 'clinic_payment_revise' | 'clinic_payment_hos'
  declare protected readonly service: ClinicPaymentReviseService

  get tips() {
    return this.service.tips
  }
  /** Whose bills these are. */
  get hospital() {
    const { HOSPITALID_TREE: id, hospitalName } = this.asked
    const { LOGO_PHOTO, HOSPITAL_NAME } = knownHospital(id) ?? {}
    return { logo: LOGO_PHOTO, name: hospitalName ?? HOSPITAL_NAME ?? this.services.current.hospital.name }
  }

  /** What is charged on top is shown before it is ordered. */
  protected payBills(group: ClinicBillGroup, chosen: ClinicBill[]) {
    const keys = chosen.map(({ REC_MASTER_ID }) => REC_MASTER_ID).join(',')
    const onCharge = this.whileShown(({ ADD_INFO, ADD_KEY }: { ADD_INFO?: string; ADD_KEY?: string }) => {
      const addInfo = parsed<ExtraCharge>(ADD_INFO) ?? {}
      const { total, ...rest } = addInfo
      if (!exact(total)?.gt(0)) return this.order(group, chosen, false, { ADD_KEY: '' })
      this.services.message.confirm({
        title: textsOf('patient_card_recharge')('messageTitle', '加收费用'),
        content: [...chargeLines(rest).map(escapeMarkup), `<strong>${money(total)}</strong>`].join('<br>'),
        okText: textsOf('commonText')('goOn', '继续'),
        onSelect: (isOk) =>
          isOk && this.sending.start(() => this.order(group, chosen, false, { ADD_KEY, addInfo })),
      })
    })
    this.sending.start(() => this.service.getExtraCharge(onCharge, keys, group.HOSPITAL_ID))
  }

  /** A paid bill, or the record of a booking. */
  paidRecGoDetail(row: PaidRow) {
    const { router } = this.services
    const { DEPT_NAME, REG_ID, REC_MASTER_ID, EXTRA_KEY } = row
    const HOSPITAL_ID = row.HOSPITAL_ID ?? this.asked.HOSPITALID_TREE
    if (DEPT_NAME && REG_ID)
      router.go('appointment_regist_detil', { RECORD: { HOSPITAL_ID, REG_ID }, ROUTE_STATE: this.state })
    else router.go('paid_record', { params: { PLACE: '0', HOSPITAL_ID, REC_MASTER_ID, EXTRA_KEY } })
  }
}
