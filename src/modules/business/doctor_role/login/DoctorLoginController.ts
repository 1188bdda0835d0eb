/*
 * Takes an account into the doctor role, either with a doctor's code and password or with a
 * virtual code for trying it. Both ways note the hospital before they ask, send through the same
 * Sending and end in DoctorLoginService.enterRole. A login with a first password turns off to the
 * password screen instead, and finds its data there through DoctorPwdInitService.
 */
import { isCode } from '@/common/flags'
import { Current } from '@/common/Current'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { DoctorLoginService } from './DoctorLoginService'
import { DoctorPwdInitService } from './DoctorPwdInitService'

/** The server's own words say what is wrong. */
const EXPLAINED = '0040105'

/** Where an account becomes a doctor of the current hospital, or tries what doctors see. */
export class DoctorLoginController extends Scope {
  doctorCode = ''
  password = ''
  readonly sending = new Sending()
  private readonly text = textsOf('doctor_login')

  constructor(
    readonly current: Current,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly service: DoctorLoginService,
    private readonly passwords: DoctorPwdInitService,
  ) {
    super()
  }

  login() {
    const { doctorCode, password, text } = this
    if (!doctorCode) return this.tell(text('doctorCodeNotNull', '医生编码不能为空！'))
    if (!password) return this.tell(text('passwordNotNull', '密码不能为空！'))
    // The answer is about this hospital, whichever the app shows by then.
    const { id: hospitalId } = this.current.hospital
    this.sending.start(() =>
      this.service.validateDoctorUser(
        hospitalId,
        doctorCode,
        password,
        this.whileShown(({ success, data, resultCode, message }) => {
          // A failed or empty answer leaves all three undefined, so the test of DOCTOR_CODE below
          // also covers failures.
          const { IS_INIT, DOCTOR_CODE, DOCTOR_PHONE } = (success && data) || {}
          if (!isCode(IS_INIT, '') && DOCTOR_CODE) {
            // Just the field is emptied; the constant taken at the start still holds the typed
            // password, which the password screen needs as the old one.
            this.password = ''
            if (!isCode(IS_INIT, 1)) return this.service.enterRole(DOCTOR_CODE, hospitalId, false)
            const phoneNum = DOCTOR_PHONE ?? ''
            // Has to be set before the router goes: the next screen copies the phone number in its
            // constructor and sends people without a doctorUser back to the login.
            this.passwords.first = { doctorUser: DOCTOR_CODE, doctorPwdOld: password, hospitalId, phoneNum }
            return void this.router.go('doctor_pwd_init')
          }
          // A success without a DOCTOR_CODE ends here too. The server's message is shown just for
          // the EXPLAINED code and if it is not empty.
          this.tell((resultCode === EXPLAINED && message) || text('networkAnomly', '网络异常！'))
        }),
      ),
    )
  }

  experience() {
    const { text, service } = this
    const { code, isVirtual } = service.doctor
    // The server would still know the account as this doctor afterwards.
    if (code && !isVirtual)
      return this.tell(text('isDoctor', '您已登录医生账号，退出医生账号后才能使用体验模式。'))
    const { id: hospitalId } = this.current.hospital
    // Gets undefined when the hospital has no virtual doctor, and then the account's role stays as
    // it is.
    const enter = this.whileShown((virtualCode?: string) => {
      if (virtualCode) service.enterRole(virtualCode, hospitalId, true)
      else this.tell(text('noExperience', '本院暂不提供体验模式，请使用医生账号登录。'))
    })
    // For most hospitals the code is known without a request, so enter can run before this
    // callback returns.
    this.sending.start(() => service.getVirtualDoctorCode(hospitalId, enter))
  }

  private tell(content: string) {
    this.message.message({ content, okText: textsOf('commonText')('iknowMsg', '我知道了') })
  }
}

VumoModule()
  .group('vumo.helvaran.doctor_role.login.controller')
  .type('controller')
  .name('DoctorLoginController')
  .params(['Current', 'Router', 'VumoMessageService', 'DoctorLoginService', 'DoctorPwdInitService'])
  .action((...services) => new DoctorLoginController(...services))
  .build()
