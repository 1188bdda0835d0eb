import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import { isCode, isSameId } from '@/common/flags'
import { inChina } from '@/common/dates'
import type { Code, CustomPatient } from '@/common/records'
import { listOf } from '@/common/requests'
import { textsOf } from '@/common/text'
import { CustomPatientService } from '@/modules/business/center/CustomPatientService'
import { type ConsultOrder, TEXT } from '@/modules/business/consultation/consult_order'
import { ConsultationOrderService } from '@/modules/business/consultation/ConsultationOrderService'
import { ConsultOrderDetailService } from '@/modules/business/consultation/ConsultOrderDetailService'
import { ORDER } from '@/modules/business/consultation/order_states'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

const { HEARD_ENDS } = CACHE_CONSTANTS.STORAGE_CACHE
const OVER: number[] = [ORDER.ENDED, ORDER.FINISHED, ORDER.CLOSED, ORDER.TIME_UP]

/** 5: the patient or the doctor says that all is said; 9: the time is up. */
type End = 5 | 9

/** The consultation that is open with a doctor; times in seconds. */
export interface OpenConsultation {
  scConsultId?: Code
  isChatOpen?: boolean | Code
  /** Left of the time that was agreed. */
  dueTime?: Code | null
  /** Left until the hospital ends it. */
  dueTimeHos?: Code | null
  /** Above 0: the talk may go on after its time, until the hospital ends it. */
  imAutoFinishTime?: Code | null
  /** So long before the end both are told of it. */
  aheadTime?: Code | null
}

/** The talk with one person, which may be a consultation that was ordered. */
export class PersonalChatService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly orders: ConsultOrderDetailService,
    private readonly caches: CacheServiceBus,
    private readonly patients: CustomPatientService,
    private readonly lists: ConsultationOrderService,
  ) {}

  /** `scConsultId`: the consultation that the talk was opened for, or -1 for whichever is open. */
  getIsChatOpen(
    yxUser: string,
    scConsultId: Code,
    onSuccess: OnReply<OpenConsultation>,
    showLoading: boolean,
  ) {
    this.http.connect<OpenConsultation | null>({
      url: 'third:pay_consult/order/config/load',
      params: { scConsultId, yxUser },
      showLoading,
      onSuccess,
    })
  }

  finishConsult(scConsultId: Code, orderState: End, onDone: () => void, showLoading = true) {
    // What follows is sent in the name of whoever is logged in.
    const done = this.current.whileSame(onDone, 'user')
    const see = (refuse?: () => void) => this.seeEnd(scConsultId, done, refuse)
    this.http.connect({
      url: 'third:pay_consult/order/finish',
      params: { scConsultId, orderState },
      showLoading,
      refusal: 'NOTHING',
      onSuccess: done,
      onRefused: (reply) => see(() => this.message.refused(reply)),
      onError: () => see(),
    })
  }
  /** An answer may have got lost, or that of the time before: the order knows whether it is over. */
  private seeEnd(scConsultId: Code, done: () => void, refuse = () => {}) {
    this.orders.getOrderDetail(
      scConsultId,
      ({ success, data }) => {
        if (!success || !OVER.includes(Number(data?.orderState))) return refuse()
        this.message.broadcast({ content: textsOf('personal_chat')('finished', '咨询已完成') })
        done()
      },
      refuse,
    )
  }

  /**
   * The talks with a doctor that were ordered before `time`, of all the account's patients; null unless the server has
   * told of each patient.
   */
  async talksBefore(yxUser: string, time?: number): Promise<ConsultOrder[] | null> {
    const people = await this.people()
    const lists = await Promise.all((people ?? []).map((one) => this.ordersOf(one)))
    if (!people || lists.includes(null)) return null
    return lists
      .flatMap((orders) => orders ?? [])
      .filter(
        ({ consultType, doctorYxUser = '', orderCreateTime }) =>
          isCode(consultType, TEXT) &&
          isSameId(doctorYxUser.replace(/.*#/, ''), yxUser.replace(/.*#/, '')) &&
          inChina(orderCreateTime).isBefore(inChina(time)),
      )
  }
  private people() {
    return new Promise<CustomPatient[] | null>((resolve) =>
      this.patients.queryCustomPatient(
        this.current.user.USER_ID ?? '',
        ({ success, data }) => resolve(success ? listOf(data) : null),
        () => resolve(null),
        false,
      ),
    )
  }
  private ordersOf({ USER_VS_ID }: CustomPatient) {
    return new Promise<ConsultOrder[] | null>((resolve) => {
      const lose = () => resolve(null)
      this.lists.getOrderList(USER_VS_ID, {
        rows: (orders) => resolve(listOf(orders)),
        refuse: lose,
        fail: lose,
      })
    })
  }

  /** The message by which each doctor has last ended a consultation: it ends no second one. */
  get heardEnds() {
    return this.caches.getStorageCache().get<Record<string, string | undefined>>(HEARD_ENDS) ?? {}
  }
  hearEnd(yxUser: string, messageId?: string) {
    this.caches.getStorageCache().set(HEARD_ENDS, { ...this.heardEnds, [yxUser]: messageId })
  }

  /** `onDone` learns whether the doctor may be reminded. */
  SentReminderConsult(scConsultId: Code, onDone: (isDone: boolean) => void) {
    this.http.connect({
      url: 'third:pay_consult/order/reminder',
      params: { scConsultId },
      refusal: 'NOTHING',
      onSuccess: () => onDone(true),
      onRefused: () => onDone(false),
      onError: () => onDone(false),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PersonalChatService: PersonalChatService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.personal_chat.service')
  .type('service')
  .name('PersonalChatService')
  .params([
    'HttpServiceBus',
    'Current',
    'VumoMessageService',
    'ConsultOrderDetailService',
    'CacheServiceBus',
    'CustomPatientService',
    'ConsultationOrderService',
  ])
  .action((...services) => new PersonalChatService(...services))
  .build()
