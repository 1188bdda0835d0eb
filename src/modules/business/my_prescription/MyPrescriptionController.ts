/*
 * Loads the list in two steps: first the user's patients, then the prescriptions found by the
 * current patient's phone and name. Answers pass through guards tied to the user and patient they
 * were asked for, so a late one cannot land under somebody else. Opening a row fetches its sheet
 * into `sheet`, which is dropped whenever the list is cleared.
 */
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { LoadedList } from '@/common/LoadedRecord'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CustomPatientService } from '../center/CustomPatientService'
import {
  MyPrescriptionsService,
  type PrescriptionRow,
  type PrescriptionSheet,
} from './MyPrescriptionsService'

/** The current patient's prescriptions, one of them as the sheet that the doctor signed. */
export class MyPrescriptionController extends Scope {
  readonly prescriptions: LoadedList<PrescriptionRow>
  sheet: PrescriptionSheet | null = null
  isPulled = false
  readonly opening = new Sending()

  constructor(
    private readonly service: MyPrescriptionsService,
    private readonly patients: CustomPatientService,
    readonly current: Current,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.prescriptions = new LoadedList('patient', (onReply, onError) => this.find(onReply, onError), {
      empty: textsOf('my_prescription')('none', '暂无处方'),
      // Without this the sheet of the former patient would stay in view after the list has gone.
      onClear: () => (this.sheet = null),
    })
    // Loads again on the way back, for instance after a patient was added on the page that
    // `askForPatient` leads to.
    listeners.regist({ when: 'ENTER', direction: 'back', action: () => this.prescriptions.load() })
  }

  private find(
    onReply: (reply: { success: boolean; message?: string; data: PrescriptionRow[] }) => void,
    onError: () => void,
  ) {
    // Both are read once, before the first request. The second request may still use them, since
    // `ifSame` stops the chain when either has changed.
    const { user, patient } = this.current
    const ifSame = <A extends unknown[]>(action: (...values: A) => void) =>
      this.current.whileSame(action, 'user', 'patient')
    this.patients.queryCustomPatient(
      user.USER_ID ?? '',
      ifSame(({ success, message, data }) => {
        if (!success) return onReply({ success, message, data: [] })
        // No patients, or none chosen, counts as a successful empty list, so loading ends
        // properly; the prescriptions are not asked for.
        if (!data?.length || !patient.USER_VS_ID) {
          onReply({ success: true, data: [] })
          return this.askForPatient()
        }
        this.service.getPrescriptionList(
          { phoneNum: patient.PHONE, patientName: patient.OFTEN_NAME },
          ifSame((reply) => onReply({ ...reply, data: reply.data?.list ?? [] })),
          ifSame(onError),
        )
      }),
      ifSame(onError),
    )
  }

  private askForPatient() {
    // The reply may come after the user has left, and the question would then pop up over another
    // page.
    if (!this.$isShown) return
    const text = textsOf('commonText')
    this.message.confirm({
      title: text('warmTipMsg', '温馨提示'),
      content: text('selectPatientMsg', '该项业务需要您先添加就诊者信息'),
      okText: text('selectOk', '前往添加'),
      cancelText: text('selectCancel', '以后再说'),
      onSelect: (isOk) => isOk && this.router.go('custom_patient'),
    })
  }

  doRefresh() {
    this.isPulled = false
    this.prescriptions.load()
  }

  open({ IS_VIEW, VIEW_TIP, PRESCRIPTION_NO, HOSPITAL_CODE }: PrescriptionRow) {
    // A row that may not be read ends here with its own explanation, and no request is sent.
    if (!isCode(IS_VIEW, 1))
      return void this.message.message({
        title: '温馨提示',
        content: VIEW_TIP,
        okText: textsOf('commonText')('iknowMsg', '我知道了'),
      })
    // Two guards are combined: this one ties the sheet to the user and patient, `whileShown` below
    // ties it to the screen.
    const show = this.current.whileSame((sheet: PrescriptionSheet) => (this.sheet = sheet), 'user', 'patient')
    this.opening.start(() =>
      this.service.getPresitionDetail(PRESCRIPTION_NO, HOSPITAL_CODE, this.whileShown(show)),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.my.prescription.controller')
  .type('controller')
  .name('MyPrescriptionController')
  .params([
    'MyPrescriptionsService',
    'CustomPatientService',
    'Current',
    'Router',
    'VumoMessageService',
    'VumoListenerRegister',
  ])
  .action((...services) => new MyPrescriptionController(...services))
  .build()
