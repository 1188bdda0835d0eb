/*
 * Shows one doctor and leads from there to the chat, a questionnaire, a group, or a request to
 * take on a patient. Loading the doctor may set off a second query, which tells whether a request
 * is already pending. A request runs through report, askFor and, for a single patient, askRemark
 * and sendRemark, after which the doctor is loaded again. The methods that act on the doctor
 * assert that the data is there, so they may be called only after a successful load.
 */
import { isCode, isOn } from '@/common/flags'
import type { LoadedRecord } from '@/common/LoadedRecord'
import type { Code, CustomPatient } from '@/common/records'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { GroupEntry } from '../groups/GroupListService'
import { firstOf, isEndOfWay } from '../groups/room'
import { nameFault } from '../NameEditor'
import { revisited } from '../revisited'
import { MyDoctorDetailsService } from './MyDoctorDetailsService'
import type { ChatDoctor } from './MyDoctorListService'
import { SelectPatientsService } from './SelectPatientsService'

const STATE = 'my_doctor_details'
const CHAT = 'personal_chat'
/**
 * The friendStatus at which a request can still be made. With another one, report only says that
 * the doctor has already received it.
 */
const NO_RELATION = 0
/** In px: what stands in the row of groups besides them. */
const REST = 98
const text = (key: string, chinese: string, values?: object) => textsOf(STATE)(key, chinese, { ...values })

declare module '@/screen_framework/states' {
  interface Opened {
    my_doctor_details: { doctorInfo: { yxUser?: string; userRole?: Code } }
  }
}

/** A doctor whom patients write to, and whom they ask to take them on. */
export class MyDoctorDetailsController extends Scope {
  readonly doctor: LoadedRecord<ChatDoctor>
  readonly sending = new Sending()
  /** The place of the picture that is shown large. */
  largePicture: number | null = null
  /** Who asks, as the doctor reads it. */
  remark = ''
  /** The doctor was asked and has not answered yet. */
  isWaiting = false
  private readonly showsGroups: boolean

  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
    service: MyDoctorDetailsService,
    private readonly requests: SelectPatientsService,
  ) {
    super()
    const { doctorInfo } = router.opened(STATE)
    // Decided once, when the screen opens. At the end of the way groups stays empty, whatever the
    // doctor's record holds.
    this.showsGroups = !isEndOfWay(router)
    this.doctor = revisited<ChatDoctor>((onReply, onError) =>
      service.getMyDoctorInfo(
        doctorInfo?.yxUser ?? '',
        (reply) => {
          // This runs before the check below because isOwn reads this.doctor.data, not the reply.
          // Its result is handed back to the service and also decides about the second query: when
          // it is falsy, nothing is asked about the friendship.
          const counts = onReply(reply)
          if (counts && reply.success && reply.data && !this.isOwn)
            requests.getBindUserInfo(
              reply.data,
              ({ friendStatus }) => (this.isWaiting = isOn(friendStatus)),
              true,
            )
          return counts
        },
        onError,
      ),
    )
  }

  /** The doctor has taken on one of the user's patients. */
  get isOwn() {
    // An id is present only if a patient was taken on, so null, undefined and an empty string all
    // count as not own.
    return !!this.doctor.data?.scUserVsId
  }
  get groups() {
    return this.showsGroups ? firstOf(this.doctor.data?.groupList ?? [], REST) : []
  }

  openGroup({ groupId }: GroupEntry) {
    this.router.go('group_details', { groupId })
  }

  /**
   * Translates the doctor's fields into those the chat and the questionnaire expect, for instance
   * doctorName into userPetname. A missing or null photo, scUserVsId or visitName becomes an empty
   * string.
   */
  private get receiver() {
    const { yxUser, userRole, doctorName, doctorPhoto, doctorSex, scUserVsId, visitName } = this.doctor.data!
    return {
      ...{ yxUser, userRole, userPetname: doctorName, userPhoto: doctorPhoto ?? '', sex: doctorSex },
      ...{ scUserVsId: scUserVsId ?? '', visitName: visitName ?? '' },
    }
  }
  sendMessage() {
    const record = { receiverInfo: this.receiver }
    // Who comes from the chat goes on with it.
    if (this.router.behind === CHAT) this.router.returnTo(CHAT, record)
    else this.router.go(CHAT, record)
  }

  openQuestionnaire() {
    const { hospitalId, deptCode, doctorCode, scUserId, scUserVsId } = this.doctor.data!
    this.router.go('questionnaire_survey', {
      queryQuestionInfoParams: { hospitalId, deptCode, doctorCode, scUserId, scUserVsId: scUserVsId ?? '' },
      receiverInfo: this.receiver,
    })
  }

  // Asking the doctor to take on a patient

  report() {
    // Held in a constant, so that both requests below concern the same doctor even if the record
    // is loaded again in between.
    const doctor = this.doctor.data!
    // The status is asked for anew at this moment instead of relying on isWaiting, which dates
    // from the last load. The patients are fetched only if there is no relation yet.
    this.sending.start(() =>
      this.requests.getBindUserInfo(doctor, ({ friendStatus }) => {
        if (isCode(friendStatus, NO_RELATION))
          return this.requests.getCustomsPatients(doctor, (patients) => this.askFor(patients))
        const content = text('requestPrompt', '医生已收到您的报到请求,请勿重复申请')
        this.message.broadcast({ content, duration: 2000 })
      }),
    )
  }
  /**
   * The number of patients decides, and looking at the first two is enough. None leads to the
   * offer to add one, exactly one goes straight to the remark, and with two or more the whole list
   * goes to the selection screen.
   */
  private askFor(patients: CustomPatient[]) {
    const [first, second] = patients
    if (!first) return this.offerPatient()
    if (!second) return this.askRemark(first)
    this.router.go('select_patients', { customsPatientsList: patients, curDoctorInfo: this.doctor.data! })
  }
  private offerPatient() {
    this.message.confirm({
      title: textsOf('commonText')('warmTipMsg', '温馨提示'),
      content: textsOf('commonText')('selectPatientMsg', '您目前还没有就诊者信息，是否立即添加'),
      okText: textsOf('commonText')('selectOk', '前往添加'),
      cancelText: textsOf('commonText')('selectCancel', '以后再说'),
      onSelect: (isOk) => isOk && this.router.go('account_authentication'),
    })
  }
  private askRemark(patient: CustomPatient) {
    // Filled in before the dialog opens, as the dialog gets this controller as its scope. A
    // patient named 李雷 starts with 我是李雷, and sendRemark later reads the field as it stands then.
    this.remark = text('iAm', '我是{{name}}', { name: patient.OFTEN_NAME })
    this.message.dialog({
      title: textsOf('commonText')('warmTipMsg', '温馨提示'),
      template: 'modules/business/patients_group/doctors/views/modify_remarks',
      scope: this,
      tapBgToClose: true,
      buttons: [{ text: text('send', '发送'), style: 'ok_button', click: () => this.sendRemark(patient) }],
    })
  }
  /**
   * With a fault the method ends before closePopup and nothing is sent. Otherwise the popup is
   * closed first, and the callback of the request loads the doctor again, which also renews
   * isWaiting through the status query.
   */
  private sendRemark(patient: CustomPatient) {
    const fault = nameFault(this.remark)
    if (fault) return this.message.broadcast({ content: fault, duration: 2000 })
    this.message.closePopup()
    this.sending.start(() =>
      this.requests.addDoctorRequest(this.doctor.data!, patient, this.remark, () => this.doctor.load()),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.my_doctor_details.controller')
  .type('controller')
  .name('MyDoctorDetailsController')
  .params(['Router', 'VumoMessageService', 'MyDoctorDetailsService', 'SelectPatientsService'])
  .action((...services) => new MyDoctorDetailsController(...services))
  .build()
