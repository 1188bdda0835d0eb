/*
 * Talks to the server about consulting doctors, hospitals and doctors' posts, and remembers per
 * user since when news about posts counts. The three list queries share one helper that turns
 * missing data into empty lists. Post operations take the user's id and pet name from the storage
 * cache at the moment of the call. getNewStatus and markSeen work on the same localStorage entry:
 * the first asks for news since the stored time, the second moves that time to now.
 */
import { serverNow } from '@/common/server_clock'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ConsultDoctorRow } from './consult_doctor'
import type { DoctorDynamic, DynamicComment } from './doctor_post'

/** What happened to doctors' posts since the user last looked. */
export interface NewStatus {
  momentsSum?: Code
  commentAndReplyRecords?: NewAction[]
}
/** A comment on a post, or an answer to one. */
export interface NewAction extends DynamicComment {
  createTime?: number
  doctorDynamics?: Pick<DoctorDynamic, 'id' | 'content'>
}

/** One of the hospitals that consult most. */
export interface ConsultHospital {
  hospitalId: Code
  hospitalName?: string
  hospitalLogo?: string
  hospitalLevel?: string
}

interface NewComment {
  doctorDynamicsId: string
  content: string
  /** A "reply" names whom it answers. */
  type: 'comment' | 'reply'
  oriDoctorCode?: string
  oriDoctorName?: string
}

/** Doctors' posts and consultations. */
export class ConsultDoctorMainService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
  ) {
    super()
  }

  /** Doctors who consult most. */
  queryTopDoctorList(onDoctors: (doctors: ConsultDoctorRow[]) => void) {
    this.list<{ doctorList?: ConsultDoctorRow[] }>('getFirstActiveDoctors', {}, (data) =>
      onDoctors(data.doctorList ?? []),
    )
  }
  /** Those whom the user follows. */
  queryMyCareList(onDoctors: (doctors: ConsultDoctorRow[]) => void) {
    // Department 0 stands for all and page 0 is the first. A list of followed doctors comes in one
    // page, so no further request is needed.
    const query = { deptCode: 0, page: 0, doctorType: 'CARE', sortType: 1 }
    this.list<{ doctorList?: ConsultDoctorRow[] }>('doctor/query/v2', query, (data) =>
      onDoctors(data.doctorList ?? []),
    )
  }
  queryTopHospital(onHospitals: (hospitals: ConsultHospital[]) => void) {
    this.list<{ hospitalList?: ConsultHospital[] }>('getFirstConsultHospitals', {}, (data) =>
      onHospitals(data.hospitalList ?? []),
    )
  }
  /**
   * Data of null reaches the callback as an empty object, which is why the callers fall back to []
   * for a missing list. A caller thus gets an array even when the server has nothing.
   */
  private list<T extends object>(operation: string, params: object, onData: (data: Partial<T>) => void) {
    this.http.connect<T | null>({
      url: `third:pay_consult/${operation}`,
      params: { ...params },
      showLoading: false,
      refusal: 'TOAST',
      onSuccess: ({ data }) => onData(data ?? {}),
    })
  }

  getNewStatus(onStatus: (status: NewStatus) => void) {
    // Kept from before the request, so that the answer can be compared with whoever is logged in
    // when it arrives.
    const { scUserId } = this
    // The id is part of the key, so users who share a device each keep their own time.
    const key = `${scUserId}startDate`
    // With nothing stored yet the period starts now and is practically empty: a new user is not
    // shown old events as news.
    const startDate = localStorage.getItem(key) ?? String(serverNow())
    this.http.connect<NewStatus | undefined>({
      url: 'third:doctor_dynamics/getNewStatus',
      params: { startDate, endDate: serverNow(), scUserId },
      showLoading: false,
      onSuccess: ({ data }) => {
        // Somebody else may have logged in meanwhile.
        if (!data || scUserId !== this.scUserId) return
        // Stores the start of the first period, not the time of the answer, so nothing between the
        // two is skipped. If the first call came at 1000, the next one at 5000 asks for 1000 to
        // 5000. The check keeps a later time that markSeen may have written while the request ran.
        if (!localStorage.getItem(key)) localStorage.setItem(key, startDate)
        onStatus(data)
      },
    })
  }

  /** The user looks at the posts now. */
  markSeen() {
    // Overwrites the stored time, so the next getNewStatus counts from this moment. It uses the
    // server's clock, like the end of the period, so a wrong device clock does not shift the two
    // against each other.
    localStorage.setItem(`${this.scUserId}startDate`, String(serverNow()))
  }

  /** One post with its comments; nothing when it is gone. */
  getDynamicDetail(doctorDynamicsId: string, onPost: (post: DoctorDynamic) => void) {
    this.http.connect<DoctorDynamic | null>({
      url: 'third:doctor_dynamics/getDynamicDetail',
      params: { doctorDynamicsId, scUserId: this.scUserId },
      // An answer without data calls nothing, so the caller must not wait for onPost to end a
      // loading state.
      onSuccess: ({ data }) => data && onPost(data),
    })
  }

  /** `onLost`: nobody knows whether it is there. */
  comment(comment: NewComment, onDone: () => void, onLost?: () => void) {
    // Both values come from one read of the cache, so the name and the id belong to the same user.
    const { userPetname: name, scUserId } = this.profile
    this.http.connect({
      url: 'third:doctor_dynamics/comment',
      type: 'POST',
      params: { ...comment, returnType: 'all', name, scUserId },
      refusal: 'TOAST',
      refusalText: '网络不稳定，请稍后重试',
      onSuccess: onDone,
      onError: onLost,
    })
  }

  /** `onReply` whatever the server says: the post shows what became of it. */
  deleteComment(doctorDynamicsId: string, commentId: string, onReply: () => void) {
    // A refusal runs the same callback as a success, after which the caller can load the post
    // again.
    this.http.connect({
      url: 'third:doctor_dynamics/deleteComment',
      type: 'POST',
      params: { doctorDynamicsId, commentId },
      refusal: 'TOAST',
      onSuccess: onReply,
      onRefused: onReply,
    })
  }

  /**
   * `isPraised` is the state wanted, not the present one: true sends 'praise', false sends
   * 'cancel'. onDone runs on success only, so a caller that changes its display there stays in
   * step with the server.
   */
  changePraiseStatus(doctorDynamicsId: string, isPraised: boolean, onDone: () => void) {
    const { userPetname: name, scUserId } = this.profile
    this.http.connect({
      url: 'third:doctor_dynamics/changePraiseStatus',
      type: 'POST',
      params: { doctorDynamicsId, type: isPraised ? 'praise' : 'cancel', name, scUserId },
      refusal: 'NOTHING',
      onSuccess: onDone,
    })
  }

  /** The user in the patients' groups; only who is there can write. */
  get scUserId() {
    return this.profile.scUserId
  }

  private get profile() {
    const { USER_ACT_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
    // Read anew at each access, so a change of login takes effect at once. Without a cached record
    // the result is an empty object, and scUserId is undefined rather than an error.
    return this.caches.getStorageCache().get<{ scUserId?: string; userPetname?: string }>(USER_ACT_INFO) ?? {}
  }
}

declare module '@/screen_framework/states' {
  interface Opened {
    new_actions: { actions: NewStatus }
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ConsultDoctorMainService: ConsultDoctorMainService
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.consult_doctor_main.service')
  .type('service')
  .name('ConsultDoctorMainService')
  .params(['HttpServiceBus', 'CacheServiceBus'])
  .action((...services) => new ConsultDoctorMainService(...services))
  .build()
