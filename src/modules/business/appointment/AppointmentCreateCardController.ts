/*
 * Checks the address and password typed for a new visit card and hands them to the screen that
 * asked. What must be filled in and where the answer goes come with the opened state; submit
 * either broadcasts the first complaint and stays, or calls onReady and goes back.
 */
import type { FieldName } from '@/common/field_names'
import { Current } from '@/common/Current'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { RsaUtilService } from '../login/RsaUtilService'
import './booking_cards'

type Complaint = [text: string, field: FieldName]

/** What a hospital wants to know for a visit card that it makes with a booking. */
export class AppointmentCreateCardController extends Scope {
  password = ''
  address = ''
  /**
   * Each entry may be missing, so a screen opened without them asks for neither address nor
   * password, and submit merely goes back.
   */
  readonly opened: Partial<Opened['create_card_info']>

  constructor(
    private readonly current: Current,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly rsa: RsaUtilService,
  ) {
    super()
    this.opened = router.opened('create_card_info')
  }

  get patientInfo() {
    return this.current.patient
  }

  submit() {
    const { password, address, opened } = this
    // Only the first complaint is shown, and the address comes before the password. The address is
    // checked only when it is needed; the password is always checked, though an empty one passes
    // when none is needed.
    const [complaint, field] = (opened.needAddress && this.wrongAddress) || this.wrongPassword || []
    if (complaint) return this.message.broadcast({ content: complaint, field })
    // The password goes through getRsaResult before it leaves this screen, the address as typed.
    // onReady runs before the screen is left.
    opened.onReady?.({ password: this.rsa.getRsaResult(password), address })
    this.router.back()
  }

  private get wrongAddress(): Complaint | undefined {
    // The first rule that fails decides, so an empty address is not called too short. Lengths from
    // 8 to 100 pass: '12345678' is long enough but fails as digits only.
    const { address } = this
    const complaint =
      (!address && '请输入地址') ||
      (address.length < 8 && '输入的地址太短！') ||
      (address.length > 100 && '输入的地址太长！') ||
      (/^\d+$/.test(address) && '地址不能全为数字！') ||
      (/^[A-Za-z]+$/.test(address) && '地址不能全为字母！')
    return complaint ? [complaint, 'address'] : undefined
  }

  private get wrongPassword(): Complaint | undefined {
    const { password, opened } = this
    const text = (key: string, chinese: string): Complaint => [
      this.i18n.get(`create_card_info.${key}`, chinese),
      'password',
    ]
    // Length is checked before content: '12345' gets the complaint about length, '12345a' the one
    // about wrong characters. An optional password skips both tests here but still may hold only
    // digits.
    if (opened.needPassword && !password) return text('inputPwd', '请输入密码')
    if (opened.needPassword && password.length !== 6) return text('PwdLengthNot', '请输入6位数字！')
    return /^\d*$/.test(password) ? undefined : text('rightPwd', '请输入正确的密码！')
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.create_card.controller')
  .type('controller')
  .name('AppointmentCreateCardController')
  .params(['Current', 'Router', 'VumoMessageService', 'VumoI18nService', 'RsaUtilService'])
  .action((...services) => new AppointmentCreateCardController(...services))
  .build()
