/*
 * Ties the user to an account of the booking platform that some hospitals demand. The form starts
 * with what is known of the user, bindingUser checks it and sends it for the current hospital, and
 * a success is written into the cached user record before the page returns to the doctor. Checks
 * made here and refusals by the server are told in different ways: the first as a message with a
 * title, the second as a notice at the password field.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { Current } from '@/common/Current'
import { isMobile } from '@/common/identity'
import type { CurrentUserRecord } from '@/common/records'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { Binding12320Service } from './Binding12320Service'

const WRONG_ACCOUNT = '0410007'

/** Some hospitals take bookings only from people with an account of the 12320 platform. */
export class Binding12320Controller extends Scope {
  USER: { PHONE_NUMBER: string; USER_CODE: string; USER_PWD: string }
  readonly sending = new Sending()

  constructor(
    private readonly current: Current,
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly service: Binding12320Service,
  ) {
    super()
    const { user, patient } = current
    // An earlier binding's phone comes before the patient's own. The password is not prefilled.
    this.USER = {
      PHONE_NUMBER: user.CO_PHONE || patient.PHONE || '',
      USER_CODE: user.CO_USERCODE ?? '',
      USER_PWD: '',
    }
  }

  /** What is wrong first, with its key. */
  private get problem() {
    // The order decides what is told: a user name of four characters is reported for its length
    // before its characters are looked at. The getter yields false when nothing is wrong.
    const { PHONE_NUMBER, USER_CODE, USER_PWD } = this.USER
    if (!PHONE_NUMBER) return ['notEmptyPhone', '手机号不能为空']
    if (!isMobile(PHONE_NUMBER)) return ['errorPhone', '手机号格式错误']
    if (!USER_CODE) return ['notEmptyUser', '用户名不能为空']
    // Both ends are allowed: 5 and 18 characters pass, 4 and 19 do not.
    if (USER_CODE.length < 5 || USER_CODE.length > 18) return ['longUser', '用户名长度只能在5位和18位之间']
    if (!/^[\w@.]+$/.test(USER_CODE)) return ['UserNameRule', '用户名必须为字母数字或"@"、"."']
    if (!USER_PWD) return ['notEmptyPwd', '密码不能为空！']
    return USER_PWD.length < 6 && ['longPwd', '密码至少为6位！']
  }

  bindingUser() {
    const { USER, current } = this
    // Has to come before `problem` is read, which looks at the same object. Only the phone is
    // trimmed; the other two are checked and sent as typed.
    USER.PHONE_NUMBER = USER.PHONE_NUMBER.trim()
    const { problem } = this
    const text = textsOf('binding12323')
    if (problem) {
      const [key, content] = problem
      return void this.message.message({ title: text('message', '消息'), content: text(key, content) })
    }
    const { PHONE_NUMBER: phoneNum, USER_CODE: userCode, USER_PWD: pswd } = USER
    const { USER_ID: userId } = current.patient
    // Taken before the request, so that a reply arriving after a change of user is not written
    // into the other one's record.
    const isSameUser = current.mark('user')
    this.sending.start(() =>
      this.service.bandingUser(
        { hospitalId: current.hospital.id, phoneNum, userCode, userId, pswd },
        ({ success, resultCode, message }) => {
          // Stands before the test for the page being shown, so the binding is kept even if the
          // user has left meanwhile.
          if (success && isSameUser()) this.keep({ CO_PHONE: phoneNum, CO_USERCODE: userCode })
          if (!this.$isShown) return
          const wrong = text('bindError', '账号或密码不正确，请输入正确的账号密码！')
          if (!success)
            return this.message.broadcast({
              content: (resultCode === WRONG_ACCOUNT && message) || wrong,
              field: 'password',
            })
          this.message.broadcast({ content: text('bindEuccess', '绑定成功！') })
          this.router.returnTo('appointment_doctor')
        },
      ),
    )
  }

  private keep(binding: Partial<CurrentUserRecord>) {
    const { CURRENT_USER_RECORD } = CACHE_CONSTANTS.MEMORY_CACHE
    // Stores a new object with the binding laid over the current record, so the remaining fields
    // are kept.
    this.caches.getMemoryCache().set(CURRENT_USER_RECORD, { ...this.current.user, ...binding })
  }
}

VumoModule()
  .group('vumo.helvaran.appoint.binding12320.controller')
  .type('controller')
  .name('Binding12320Controller')
  .params(['Current', 'CacheServiceBus', 'Router', 'VumoMessageService', 'Binding12320Service'])
  .action((...services) => new Binding12320Controller(...services))
  .build()
