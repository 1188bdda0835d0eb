import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ClinicDetail, ScheduleRecord } from './booking'
import type { DoctorKey } from './DoctorConsultationService'

/** A doctor in a hospital's network clinic. */
export interface OnlineDoctor {
  DEPT_CODE?: string
  DOCTOR_CODE?: string
  /** 0 seeing patients, 1 full for today, 2 stopped. */
  NETWORK_STATUS?: Code
  DOCTOR_SCHEDULE_LIST?: ScheduleRecord[]
}
/** Who sees patients by video, and who prescribes from afar. */
export interface OnlineDoctors {
  diagnosisList: OnlineDoctor[]
  prescriptionList: OnlineDoctor[]
}

interface OnlineVisit {
  /** Of a visit that has begun; else one is ordered. */
  REG_ID?: string
  netWorkShedule?: OnlineDoctor[]
  netHosRegistFeeType?: Code
}

declare module '@/screen_framework/states' {
  interface Opened {
    video_interrogation: OnlineVisit & { clinicDetail?: ClinicDetail }
    purchase_medince: OnlineVisit & { clinicSource?: ClinicDetail }
  }
}

/** The last of these lists that holds anybody counts. */
const lists = ['RunningLst', 'EnoughLst', 'StopLst']

/** Visits by video. */
export class VideoInterrogationService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /** How a doctor of the network clinic stands; a refusal is shown here. */
  queryDoctorData(
    { hospitalId: hospitalID, deptCode: DEPT_CODE, doctorCode: DOCTOR_CODE }: DoctorKey,
    onDone: (doctors: OnlineDoctors) => void,
  ) {
    this.http.connect<Partial<Record<string, OnlineDoctor[]>> | null>({
      url: 'appoint/action/NetworkHospitalActionC.jspx',
      params: {
        op: 'getOnlineDoctorsByDeptIdActionC',
        ...{ hospitalID, DEPT_CODE, DOCTOR_CODE, BUSSINESS_TYPE: '2', IS_ONLINE: '1' },
      },
      showLoading: false,
      refusal: 'TOAST',
      onSuccess: ({ data }) => {
        const listOf = (kind: string) =>
          lists.reduce<OnlineDoctor[]>((found, list) => {
            const doctors = data?.[kind + list]
            return doctors?.length ? doctors : found
          }, [])
        onDone({ diagnosisList: listOf('diagnosis'), prescriptionList: listOf('prescription') })
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VideoInterrogationService: VideoInterrogationService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.video_interrogation.service')
  .type('service')
  .name('VideoInterrogationService')
  .params(['HttpServiceBus'])
  .action((...services) => new VideoInterrogationService(...services))
  .build()
