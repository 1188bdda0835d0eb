import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { KeepsPerson } from '@/common/person'
import type { CustomPatient } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { Md5UtilService } from '../login/Md5UtilService'

const INSURANCE = '/medicalSecurity/action/MedicalSecurityActionC.jspx'

export interface InsuranceForm {
  insuranceCardNum: string
  insuranceCardPassword: string
  /** The code sent for the card. */
  validationNum: string
}

/** Ties a medical-insurance card to a patient at a hospital. */
export class BindMSCardService extends Live implements KeepsPerson {
  /** Whose card it is; set before `bindMSCard` opens. */
  bindModel: Pick<CustomPatient, 'USER_VS_ID' | 'ID_NO' | 'OFTEN_NAME'> = {}

  constructor(
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly digests: Md5UtilService,
  ) {
    super()
  }

  forgetPerson() {
    this.bindModel = {}
  }

  getValidateNum(onSent: () => void, hospitalId: string, cardNumber: string, onSettled: () => void) {
    this.http.connect({
      url: INSURANCE,
      params: {
        op: 'getMessageCodeRequest',
        ...this.paramsOf(hospitalId, cardNumber),
        BUSINESS_TYPE: '4001',
      },
      onSuccess: ({ success, message }) =>
        success ? onSent() : this.message.broadcast({ content: message }),
      onSettled,
    })
  }

  /** The card's password stays here: a digest that fits one code only is sent. */
  doBindInsuranceCard(onBound: () => void, form: InsuranceForm, hospitalId: string, onSettled: () => void) {
    const { insuranceCardNum, insuranceCardPassword, validationNum } = form
    const { digests } = this
    this.http.connect({
      url: INSURANCE,
      params: {
        op: 'signMedicalSecurityCard',
        ...this.paramsOf(hospitalId, insuranceCardNum),
        MSG_CODE: validationNum,
        MS_ONLINE_PASSWORD: digests.md5(`${digests.md5(insuranceCardPassword)}|${validationNum}`),
      },
      onSuccess: ({ success, message }) => (success ? onBound() : this.refuse(message)),
      onSettled,
    })
  }

  private paramsOf(HOSPITAL_ID: string, MEDICAL_SECURITY_CARD_NO: string) {
    const { USER_VS_ID, OFTEN_NAME, ID_NO } = this.bindModel
    return { HOSPITAL_ID, USER_VS_ID, OFTEN_NAME, ID_NO, MEDICAL_SECURITY_CARD_NO }
  }

  private refuse(message?: string) {
    this.message.message({
      title: this.i18n.get('bindMSCard.msg', '消息'),
      content: message || this.i18n.get('bindMSCard.netMiss', '网络异常！'),
      okText: this.i18n.get('bindMSCard.know', '知道了'),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    BindMSCardService: BindMSCardService
  }
}

VumoModule()
  .group('vumo.helvaran.center.bindMSCard.service')
  .type('service')
  .name('BindMSCardService')
  .params(['HttpServiceBus', 'VumoMessageService', 'VumoI18nService', 'Md5UtilService'])
  .action((...services) => new BindMSCardService(...services))
  .build()
