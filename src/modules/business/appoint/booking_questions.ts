import { isCode } from '@/common/flags'
import { ageText } from '@/common/age'
import { isDataBlank } from '@/common/identity'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import { plugins } from '@/screen_framework/plugins'
import { Scope } from '@/screen_framework/scope'
import '@/common/Current'
import { VumoLogger } from '@/vumo_framework/VumoLogger'
import '@/vumo_framework/VumoMessageService'
import { whyNoVideo } from '../appointment/notice'
import { videoAccount } from '../login/video_account'
import type { BookingConfirmation } from './BookingConfirmation'
import type { BookingDetails } from './BookingConfirmService'
import { CardCheck } from './CardCheck'

/** For the video kit to log the user in. */
const PATIENCE = 20000

const message = () => injector.get('VumoMessageService')

/** Everything that the patient reads or answers before a booking goes out; false: they would rather not book. */
export async function askFirst(page: BookingConfirmation, isBack: boolean) {
  const isAgreed = page.isNetworkDept ? await openVideo(page) : await askAboutAge(page)
  // One notice is enough, and who comes back from the form of a new card has read it.
  return isAgreed === 'asked' || (isAgreed && (isBack || (await tellExtraPay(page))))
}

async function openVideo(page: BookingConfirmation): Promise<boolean> {
  const { service, videoFailed } = page.options
  const reason = whyNoVideo()
  if (reason) {
    service.recordObstacle('NetDeptSupportWeb')
    message().refused({ message: reason })
    return false
  }
  const { TyRtc } = plugins()
  if (!TyRtc) {
    VumoLogger.info('*******视频插件初始化失败！*******')
    service.recordObstacle('VideoInitFail')
    page.tell(videoFailed)
    return false
  }
  try {
    const isIn = await new Promise<boolean>((resolve) => {
      setTimeout(() => resolve(false), PATIENCE)
      TyRtc.login(
        () => resolve(true),
        () => resolve(false),
        videoAccount(injector.get('Current').user),
      )
    })
    if (!isIn) page.tell('网络科室登录失败！')
    return isIn && page.$isShown
  } catch {
    service.recordObstacle('NetDeptAppointFail')
    page.tell(videoFailed)
    return false
  }
}

const isListed = (page: BookingConfirmation, codes?: Code) =>
  String(codes ?? '')
    .split(',')
    .includes(page.booking.doctorInfo.DEPT_CODE ?? '')

/** "asked": the patient has read a notice and wants to go on. */
async function askAboutAge(page: BookingConfirmation): Promise<boolean | 'asked'> {
  const { TJ_CHILDREN_AGE, TJ_CHILDREN_DEPT, CHILDREN_AGE_INFO } = page.reads('childrenNotice')
  const age = ageText(page.patient.DATE_OF_BIRTH)
  const years = age.endsWith('个月') ? Math.round((parseInt(age) / 12) * 10) / 10 : parseInt(age)
  const isAsked = !!page.page && isListed(page, TJ_CHILDREN_DEPT) && years >= Number(TJ_CHILDREN_AGE)
  if (!isAsked || !CHILDREN_AGE_INFO) return true
  const isSure = await new Promise<boolean | undefined>((resolve) =>
    message().confirm({
      title: page.text('messageTitle', '温馨提示'),
      content: String(CHILDREN_AGE_INFO),
      cancelText: '否',
      okText: '是',
      onSelect: resolve,
    }),
  )
  return !!isSure && 'asked'
}

async function tellExtraPay(page: BookingConfirmation) {
  const { EXTRA_PAY_TIP, EXTRA_PAY_DEPT } = page.reads('extraPayNotice')
  if (isDataBlank(EXTRA_PAY_TIP) || !isListed(page, EXTRA_PAY_DEPT)) return true
  return new Promise<boolean | undefined>((resolve) =>
    message().message({
      title: page.text('messageTitle', '温馨提示'),
      content: String(EXTRA_PAY_TIP),
      okText: '知道了',
      tapBgToClose: true,
      onOk: resolve,
    }),
  )
}

/** At the hospital that people only try the app with. */
export function tellTrial(page: BookingConfirmation, onRead: () => void) {
  message().message({
    title: page.text('message', '消息'),
    content: page.text('hospitalmessage', '体验医院仅供用户体验，不能作为实际就诊依据'),
    tapBgToClose: true,
    onOk: onRead,
  })
}

/** Some hospitals register only who proves the card; null when the patient gave up. */
export async function proveCard(
  page: BookingConfirmation,
  postdata: BookingDetails,
): Promise<BookingDetails | null> {
  const { hospital } = injector.get('Current')
  if (!isCode(hospital.is_regist_card_pwd, 1) || !postdata.CARD_NO) return postdata
  const check = Scope.under(page, () => new CardCheck(postdata.CARD_NO))
  const proof = await check.ask(textsOf('regist_confirm')('cardVerification', '挂号就诊卡验证'))
  return proof && { ...postdata, CARD_NO: proof.number, CARD_PWD: proof.password }
}
