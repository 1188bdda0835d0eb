import type { FieldName } from '@/common/field_names'
import { ageText } from '@/common/age'
import { hasRightCheckCharacter, isDataBlank, isIdNo, isMobile, widenIdNo } from '@/common/identity'
import { Live } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

const HAN = /[\u4E00-\u9FA5\uFE30-\uFFA0]/

/** Checks of what people type about themselves: true, or false after a toast that says what is wrong. */
export class CenterUtilService extends Live {
  constructor(
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
  ) {
    super()
  }

  isDataBlank(value: unknown) {
    return isDataBlank(value)
  }
  isDataBlankAndHint(value: unknown, text: string) {
    if (isDataBlank(value)) this.messagePrompt(text)
    return !isDataBlank(value)
  }

  validateMobil(phone?: string | null) {
    if (isDataBlank(phone)) return this.refuse('add_patient_info.phoneNotNull', '手机号不能为空！')
    return (
      isMobile(phone!.trim()) || this.refuse('add_patient_info.phoneLangIsFalse', '手机号格式或长度错误！')
    )
  }

  validateIdNo(idNo?: string | null) {
    if (isDataBlank(idNo))
      return this.refuse('account_authentication.idNoNotImpty', '身份证不能为空！', 'idNo')
    const isRight = isIdNo(idNo!.trim())
    return isRight || this.refuse('account_authentication.idNoError', '请输入正确的身份证格式！', 'idNo')
  }

  validateCheckCode(code?: string | null) {
    if (!code || code === 'NULL' || code === 'null')
      return this.refuse('regist.emptyCode', '验证码不能为空！')
    if (code.length > 1 && !/^\d+$/.test(code.trim()))
      return this.refuse('regist.CheckFormartAgain', ' 请输入正确验证码')
    return true
  }

  validatePassWord(password?: string | null) {
    if (isDataBlank(password)) return this.refuse('login.emptyUserPass', '密码不能为空！')
    const text = password!
    if (HAN.test(text)) return this.refuse('login.passContainHan', '密码不能包含汉字！')
    if (!/^[A-Za-z\d!@#$*_]+$/.test(text.trim()))
      return this.refuse('regist.PassFormartAgain', ' 密码必须字母、数字或者特殊字符(!@#$*_ )！')
    if (text.length > 16) return this.refuse('change_pwd.newLess17', '密码必须小于17位！')
    if (text.length < 6) return this.refuse('change_pwd.newMore5', '密码必须大于5位！')
    return true
  }

  validateGuideNum(number?: string | null) {
    return isDataBlank(number) || /^[1-9]\d{4}$/.test(number!.trim())
  }

  idNoCheck(idNo: string) {
    return isIdNo(idNo)
  }
  get18Ic(idNo: string) {
    return widenIdNo(idNo)
  }
  authIdNo(idNo: string) {
    return hasRightCheckCharacter(idNo)
  }
  trim(text: string) {
    return text.trim()
  }
  ageBydateOfBirth(date?: string) {
    return ageText(date)
  }

  messagePrompt(text: string) {
    this.message.broadcast({ content: text })
  }

  /** An escape that hides nothing: for values that earlier versions kept in this form, never for secrets. */
  encrypt(text?: string | null) {
    return Array.from({ length: text?.length ?? 0 }, (_, at) => `\\${text!.charCodeAt(at).toString(8)}`).join(
      '',
    )
  }
  decrypt(text?: string | null) {
    const codes = (text ?? '').split('\\').slice(1)
    return codes.map((code) => String.fromCharCode(Number.parseInt(code, 8))).join('')
  }

  private refuse(key: string, text: string, field?: FieldName) {
    const content = this.i18n.get(key, text)
    if (field) this.message.broadcast({ content, field })
    else this.messagePrompt(content)
    return false
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    CenterUtilService: CenterUtilService
  }
}

VumoModule()
  .group('vumo.helvaran.center.util.service')
  .type('service')
  .name('CenterUtilService')
  .params(['VumoMessageService', 'VumoI18nService'])
  .action((...services) => new CenterUtilService(...services))
  .build()
