import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { CustomPatient } from '@/common/records'
import { escapeMarkup } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { Md5UtilService } from '../login/Md5UtilService'

const INSURANCE = '/medicalSecurity/action/MedicalSecurityActionC.jspx'

/** How far a card is tied to its patient, as the server says. */
export interface InsuranceCard {
  /** "0001" done, "0002" under way, "0003" not tied, "0000" failed. */
  STATUS?: string
  MEDICAL_SECURITY_CARD_NO?: string
  ERROR_MSG?: string
}

const states: Record<string, [key: string, text: string]> = {
  '0003': ['noBing', '未绑定'],
  '0002': ['nowBing', '绑定中'],
  '0001': ['binged', '已绑定'],
  '0000': ['bingFalse', '绑定失败'],
}
export function insuranceText(i18n: VumoI18nService, card: InsuranceCard | null) {
  const [key, text] = states[card?.STATUS ?? ''] ?? []
  return key ? i18n.get(`update_user.${key}`, text) : i18n.get('comm_patient_detail.query', '查询')
}

export interface InsuranceForm {
  insuranceCardNum: string
  insuranceCardPassword: string
  /** The code sent for the card. */
  validationNum: string
}

type Insured = Pick<CustomPatient, 'USER_VS_ID' | 'ID_NO' | 'OFTEN_NAME'>

declare module '@/screen_framework/states' {
  interface Opened {
    /** Whose card it is. */
    bindMSCard: { bindModel: Insured }
  }
}

/** Ties a medical-insurance card to a patient at a hospital. */
export class BindMSCardService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly digests: Md5UtilService,
    private readonly router: Router,
  ) {
    super()
  }

  /** Leads to the form, or says why there is nothing to fill in. */
  openFor({ USER_VS_ID, ID_NO, OFTEN_NAME }: CustomPatient, { STATUS, ERROR_MSG }: InsuranceCard) {
    const text = (key: string, chinese: string) => this.i18n.get(`update_user.${key}`, chinese)
    const tell = (content: string) => this.message.broadcast({ content })
    const open = () => this.router.go('bindMSCard', { bindModel: { USER_VS_ID, ID_NO, OFTEN_NAME } })
    // A child without a number has a stand-in.
    if (!ID_NO || ID_NO.startsWith('XNSF'))
      return tell(text('pleaseInformationAndSubmit', '请先完善账号实名信息并提交！'))
    if (!STATUS || STATUS === '0003') return void open()
    if (STATUS === '0002') return tell(text('yourHealthBang', '您的医保卡正在绑定中！'))
    if (STATUS === '0001') return tell(text('yourHealthBangOk', '您的医保卡已绑定成功！'))
    if (STATUS !== '0000') return
    this.message.confirm({
      title: text('sms', '消息'),
      content: ERROR_MSG
        ? text('yourHealthBangFalseRuse', '您的医保卡绑定失败，失败原因：<br>') +
          escapeMarkup(ERROR_MSG) +
          text('yourHealthBangRuseFalse', '。<br>是否重新绑定？')
        : text('yourHealthBangFalse', '您的医保卡绑定失败，是否重新绑定？'),
      okText: text('bindAgain', '重新绑定'),
      onSelect: (isOk) => isOk && open(),
    })
  }

  getValidateNum(
    person: Insured,
    onSent: () => void,
    hospitalId: string,
    cardNumber: string,
    onSettled: () => void,
  ) {
    this.http.connect({
      url: INSURANCE,
      params: {
        op: 'getMessageCodeRequest',
        ...paramsOf(person, hospitalId, cardNumber),
        BUSINESS_TYPE: '4001',
      },
      refusal: 'TOAST',
      onSuccess: onSent,
      onSettled,
    })
  }

  /** The card's password stays here: a digest that fits one code only is sent. */
  doBindInsuranceCard(person: Insured, onBound: () => void, form: InsuranceForm, hospitalId: string) {
    const { insuranceCardNum, insuranceCardPassword, validationNum } = form
    const { digests } = this
    this.http.connect({
      url: INSURANCE,
      params: {
        op: 'signMedicalSecurityCard',
        ...paramsOf(person, hospitalId, insuranceCardNum),
        MSG_CODE: validationNum,
        MS_ONLINE_PASSWORD: digests.md5(`${digests.md5(insuranceCardPassword)}|${validationNum}`),
      },
      onSuccess: ({ success, message }) => (success ? onBound() : this.refuse(message)),
    })
  }

  private refuse(message?: string) {
    this.message.message({
      title: this.i18n.get('bindMSCard.msg', '消息'),
      content: message || this.i18n.get('bindMSCard.netMiss', '网络异常！'),
      okText: this.i18n.get('bindMSCard.know', '知道了'),
    })
  }
}

const paramsOf = (person: Insured, HOSPITAL_ID: string, MEDICAL_SECURITY_CARD_NO: string) => ({
  ...person,
  HOSPITAL_ID,
  MEDICAL_SECURITY_CARD_NO,
})

declare module '@/screen_framework/injector' {
  interface Injectables {
    BindMSCardService: BindMSCardService
  }
}

VumoModule()
  .group('vumo.helvaran.center.bindMSCard.service')
  .type('service')
  .name('BindMSCardService')
  .params(['HttpServiceBus', 'VumoMessageService', 'VumoI18nService', 'Md5UtilService', 'Router'])
  .action((...services) => new BindMSCardService(...services))
  .build()
