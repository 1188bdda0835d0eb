/*
 * Leads from a notice to the screen or service that deals with its subject. `linkOf` reads a key,
 * data and parameters from the notice, and the key picks an entry of `screens`. Most entries go
 * straight to the router; some fetch a text or call a service of another module first. `textOf`
 * and `open` both rely on `wayOf`, so a label is given only where `open` has an entry to run.
 */
import { lateForUser } from '@/common/late'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { MessageCenterService } from './MessageCenterService'
import { linkOf, linkText, type NoticeLink, type NoticeMessage, pushDate } from './notices'

/**
 * The module is imported inside a function, so it is not loaded together with this one.
 */
const paidBills = lateForUser(
  'ClinicPaidMessageService',
  () => import('../my_wallet/clinic_payment/ClinicPaidMessageService'),
)

const chats = lateForUser('ChatLinkService', () => import('../patients_group/message/ChatLinkService'))

/**
 * `open` ignores what an entry returns, so an entry may end in a router call, a request or a late
 * service alike.
 */
type Open = (link: NoticeLink, notice: NoticeMessage) => unknown

/** What holds in every patient group. */
const GROUP_RULES = [
  '请尊重群里的每一位患者和医生，友善交流。',
  '群里的内容仅供参考，不能代替就诊；症状加重时请及时到医院。',
  '请保护好自己和他人的隐私，不要发送身份证号、电话和住址。',
  '请不要发布广告、推销药品或转发未经证实的消息。',
  '遇到不当内容，可以在对方的主页上举报。',
]
  .map((rule, place) => `<p>${place + 1}. ${rule}</p>`)
  .join('')

/** From a notice to what it is about. */
export class NoticeLinkService {
  private readonly screens: Record<string, Open>

  constructor(router: Router, service: MessageCenterService) {
    // `PUSH_DATE` is written after the spread, so it wins over a field of that name in the data.
    const dated = ({ data }: NoticeLink, notice: NoticeMessage) => ({ ...data, PUSH_DATE: pushDate(notice) })
    // The fields that `ButtonPage` reads. A button without a text, or with a state that the router
    // does not know, is not shown there, so both may be missing here.
    const page = ({ parameter }: NoticeLink, { MESSAGE_TITLE }: NoticeMessage) => ({
      title: MESSAGE_TITLE,
      buttoText: parameter.BUTTON_TEXT,
      jumpRouter: parameter.JUMP_ROUTER,
    })

    // The keys must match what `linkOf` gives; the state opened may be called something else, as
    // `rebate` opens `apply_cash`. A new kind of notice needs an entry here, or it counts as
    // leading nowhere.
    this.screens = {
      query_card_result: ({ data }) => router.go('query_card_result', { data }),
      appoint_regist_detail: ({ data: { HOSPITAL_ID, REG_ID } }) =>
        router.goTo('appointment_regist_detil', { RECORD: { HOSPITAL_ID, REG_ID } }),
      rebate: () => router.go('apply_cash'),
      refund_history: (_, { HOSPITAL_ID }) => router.go('refund_history', { messageHospital: HOSPITAL_ID }),
      // The order number comes from the link's parameters, but the hospital from the notice
      // itself.
      paid_record: ({ parameter: { ORDER_NO } }, { HOSPITAL_ID }) =>
        paidBills((bills) => bills.getPaidList({ PLACE: '1', ORDER_NO, HOSPITAL_ID })),
      report: (link, notice) =>
        router.go('report_reminder', { reportData: dated(link, notice), userVsId: notice.USER_VS_ID }),
      doctor: (link, notice) =>
        router.go('medical_orders_reminder', { doctorOrdersData: dated(link, notice) }),
      case: (link, notice) =>
        router.go('medical_record_reminder', { medicalRecordData: dated(link, notice) }),
      inpatient_payment_record: ({ data }) =>
        router.go('zerede_inpatient_payment', { messageCenterParams: data }),
      home_web: ({ data: { ADV_LOCAL, ADV_NAME } }) =>
        router.goTo('homeWeb', { ADV_DATA: { ADV_LOCAL, ADV_NAME } }),
      couponsRecord: () => router.go('couponsRecord'),
      clound_his_message: ({ data }) => router.go('clound_his_message', { MESSAGE: data }),
      url: (link, notice) => router.go('show_web_page', { url: notice.URL, ...page(link, notice) }),
      // The notice does not carry its text, so the screen opens only once the text has come;
      // `open` returns true without waiting for that.
      html: (link, notice) =>
        service.getHtml(notice.MESSAGE_ID, (messageHtml) =>
          router.go('show_html', { messageHtml, ...page(link, notice) }),
        ),
      unified_push: ({ data }) => router.go('unified_push', { msgData: data }),
      medication_push: ({ data }) => router.go('medication_push', { medicationData: data }),
      treatment_plan_push: ({ data }) => router.go('treatment_plan_push', { treatmentPlan: data }),
      consulationnote: () => router.go('consulationnote'),
      questionnaire_search: ({ data: { url, zenthMsgType } }) =>
        router.goTo('questionnaire_search', { URL: url, zenthMsgType }),

      // What the patient groups send
      welcome_to_group: () => router.go('show_html', { title: '入群须知', messageHtml: GROUP_RULES }),
      new_friends: () => router.go('new_friends'),
      // The two chat entries hand their data to the same late service, which takes over from
      // there.
      group_chat: ({ data }) => chats((service) => service.openGroup(data)),
      conversation: ({ data }) => chats((service) => service.openChat(data)),
      disable_send_message: ({ data }) => router.go('disable_send_message', { disableSendMsgParams: data }),
      medicSuggestion: ({ data }) =>
        router.goTo('consult_order_detail', { consultOrderID: data.scConsultId }),
      referral_detail: ({ data }) => router.goTo('referral_detail', { referralData: data }),
    }
  }

  /** Nothing for a notice that leads nowhere, or somewhere that this app does not know. */
  private wayOf(notice: NoticeMessage) {
    const link = linkOf(notice)
    // `Object.hasOwn` keeps a key such as "constructor" from finding what every object inherits; a
    // plain lookup would take that for an entry.
    return link && Object.hasOwn(this.screens, link.key) && { link, open: this.screens[link.key] }
  }
  /** What the way is called; "" where there is none. */
  textOf(notice: NoticeMessage) {
    return this.wayOf(notice) ? linkText(notice) : ''
  }
  /**
   * True means that an entry was found and started, not that its screen has opened. On false,
   * `MessageCenterController` tells the user where a notice just read has gone.
   */
  open(notice: NoticeMessage) {
    const way = this.wayOf(notice)
    if (way) way.open(way.link, notice)
    return !!way
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    NoticeLinkService: NoticeLinkService
  }
}

VumoModule()
  .group('vumo.helvaran.messagecenter.notice_link.service')
  .type('service')
  .name('NoticeLinkService')
  .params(['Router', 'MessageCenterService'])
  .action((...services) => new NoticeLinkService(...services))
  .build()
