import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { type Code, type CustomPatient, EXPERIENCE_HOSPITAL } from '@/common/records'
import { CustomPatientService } from '@/modules/business/center/CustomPatientService'
import { Live } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { tellRefusal } from '../refusal'
import type { ChatDoctor } from './MyDoctorListService'

/** Asks doctors to take on one of the user's patients. */
export class SelectPatientsService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
    private readonly patients: CustomPatientService,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
  ) {
    super()
  }

  /** How the user stands with the doctor; `friendStatus` 0: they may be asked. `isAside`: nobody waits for it. */
  getBindUserInfo(
    { hospitalId, deptCode, doctorCode }: ChatDoctor,
    onData: (relation: { friendStatus?: Code }) => void,
    isAside = false,
  ) {
    this.http.connect<{ friendStatus?: Code } | null>({
      url: 'third:/patientDoctor/getRelationStatus',
      params: { userId: this.current.user.USER_ID, hospitalId, deptCode, doctorCode },
      ...(isAside ? { showLoading: false, refusal: 'NOTHING' } : tellRefusal()),
      onSuccess: ({ data }) => onData(data ?? {}),
    })
  }

  /** The user's patients; those for trying out are for the hospital that is. */
  getCustomsPatients(doctor: ChatDoctor, onPatients: (patients: CustomPatient[]) => void) {
    this.patients.queryCustomPatient(this.current.user.USER_ID ?? '', (reply) => {
      if (!reply.success) return this.message.refused(reply, tellRefusal().refusalText, 2000)
      const isForTrying = doctor.hospitalId === EXPERIENCE_HOSPITAL
      onPatients((reply.data ?? []).filter(({ PATIENT_TYPE }) => isForTrying || !isCode(PATIENT_TYPE, 0)))
    })
  }

  /** `onDone` runs once the user has read that it was sent. */
  addDoctorRequest(doctor: ChatDoctor, patient: CustomPatient, friendDesc: string, onDone: () => void) {
    const { hospitalId, deptCode, doctorCode, doctorName, deptName } = doctor
    const { USER_VS_ID, OFTEN_NAME, ID_NO, SEX, DATE_OF_BIRTH, PHONE } = patient
    this.http.connect({
      url: 'third:patientDoctor/add',
      params: {
        ...{ userVsId: USER_VS_ID, visitName: OFTEN_NAME, idNo: ID_NO, sex: SEX, dateOfBirth: DATE_OF_BIRTH },
        ...{ phone: PHONE, hospitalId, deptCode, doctorCode, doctorName, deptName, friendDesc },
      },
      ...tellRefusal(),
      onSuccess: () =>
        this.message.message({
          title: this.i18n.get('commonText.warmTipMsg', '温馨提示'),
          content: this.i18n.get('select_patients.sent', '您的报道申请已成功发送,请等待医生审核。'),
          onOk: onDone,
        }),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    SelectPatientsService: SelectPatientsService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.select_patients.service')
  .type('service')
  .name('SelectPatientsService')
  .params(['HttpServiceBus', 'Current', 'CustomPatientService', 'VumoMessageService', 'VumoI18nService'])
  .action((...services) => new SelectPatientsService(...services))
  .build()
