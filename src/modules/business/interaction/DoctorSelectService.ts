/*
 * Asks for the doctors with whom the current patient has registered at the current hospital.
 * Hospital, user and patient are taken from `Current` rather than from the caller, and the rows
 * are unpacked so that the reply fits a loaded list.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BOARD } from './board/BoardService'

/** A doctor with whom the patient has registered. */
export interface SeenDoctor {
  /**
   * The one field that is sure to be there; whoever shows or passes on the others must cope
   * without them.
   */
  DOCTOR_CODE: string
  DOCTOR_NAME?: string
  DEPT_CODE?: string
  DEPT_NAME?: string
  DOCTOR_TITLE?: string
  DOCTOR_PIC_PATH?: string
  /** Messages of theirs that the patient has not read. */
  READ_NUM?: Code
}

/** To whom a patient can leave messages. */
export class DoctorSelectService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {}

  queryDoctorList(onReply: OnReply<SeenDoctor[]>, onError: () => void) {
    // Read at each call, so a reload after a change of patient asks for the new one.
    const { hospital, user, patient } = this.current
    this.http.connect<{ rows?: SeenDoctor[] } | null>({
      url: BOARD,
      params: {
        op: 'querydoctorbyregeist',
        hospitalId: hospital.id,
        userId: user.USER_ID,
        userVsId: patient.USER_VS_ID,
      },
      showLoading: false,
      // The list wants a bare array: `{ rows: [a, b] }` becomes `[a, b]`, and null data becomes
      // undefined. `success` and `message` pass through, so a refusal keeps its reason.
      onSuccess: ({ success, message, data }) => onReply({ success, message, data: data?.rows }),
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    DoctorSelectService: DoctorSelectService
  }
}

VumoModule()
  .group('vumo.helvaran.interaction.doctors.service')
  .type('service')
  .name('DoctorSelectService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new DoctorSelectService(...services))
  .build()
