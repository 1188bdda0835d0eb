/*
 * Answers two questions of the patient's board page about a doctor: whether messages are taken,
 * and where the photo is. Both go to the address of the board service under an `op` of their own.
 * The first reply is passed on whole, while the second is cut down to the path.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BOARD } from './board/BoardService'

/** What a patient's page needs to know of the doctor. */
export class DoctorMessageBoardService {
  constructor(private readonly http: HttpServiceBus) {}

  /** `FLAG` 0: the doctor takes no messages. */
  queryDoctorBindingFlag(
    hospitalId: string,
    doctorCode: string,
    onReply: OnReply<{ FLAG?: Code }>,
    onError: () => void,
  ) {
    // Both callbacks are those of the caller's record, which thereby learns of a refusal as well
    // as of a failed request.
    this.http.connect<{ FLAG?: Code } | null>({
      url: BOARD,
      params: { op: 'queryDoctorFlag', hospitalId, doctorCode },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }

  /**
   * Has no error callback: the photo is an extra, and the page works without it.
   */
  queryDoctorCareInfo(
    HOSPITAL_ID: string,
    DEPT_CODE: string | undefined,
    DOCTOR_CODE: string,
    onPhoto: (path?: string) => void,
  ) {
    this.http.connect<{ DOCTOR_PIC_PATH?: string } | null>({
      url: BOARD,
      params: { op: 'queryDoctorInfo', HOSPITAL_ID, DOCTOR_CODE, DEPT_CODE },
      showLoading: false,
      // `onPhoto` is also called when the reply holds no data or no path, then with undefined.
      onSuccess: ({ data }) => onPhoto(data?.DOCTOR_PIC_PATH),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    DoctorMessageBoardService: DoctorMessageBoardService
  }
}

VumoModule()
  .group('vumo.helvaran.interaction.doctor_board.service')
  .type('service')
  .name('DoctorMessageBoardService')
  .params(['HttpServiceBus'])
  .action((...services) => new DoctorMessageBoardService(...services))
  .build()
