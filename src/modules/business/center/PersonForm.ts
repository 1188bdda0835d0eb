import { Countdown } from '@/common/Countdown'
import { birthDateOf, sexOf, withoutCountryCode } from '@/common/identity'
import { Live } from '@/screen_framework/scope'

/** A patient as typed. What the ID number says of sex and birth date need not be chosen. */
export class PersonForm extends Live {
  OFTEN_NAME = ''
  ID_NO = ''
  PHONE = ''
  /** Proves another phone than the known one. */
  loginNum = ''
  knownPhone = ''
  IS_CHILD = false
  /** Sex and birth date as chosen, or known from before. */
  sexView: 1 | 2 | '' = ''
  CLINIC_DATE = ''
  /** The server's stand-in for the ID number of a patient who has none. */
  saveIdNo = ''

  /** Until when no other code may be asked for, by message and by call. */
  readonly countdown = new Countdown()
  readonly callWait = new Countdown()
  /** Offers a call to those whom the message does not reach. */
  isVoiceVerificationCode = false

  get SEX() {
    return sexOf(this.ID_NO) ?? this.sexView
  }
  get DATE_OF_BIRTH() {
    return birthDateOf(this.ID_NO) || this.CLINIC_DATE
  }
  get realIdNo() {
    return this.ID_NO || this.saveIdNo
  }
  get needsCode() {
    return withoutCountryCode(this.PHONE) !== withoutCountryCode(this.knownPhone)
  }
  /** A phone that a code is on its way to stays as it is. */
  get isPhoneLocked() {
    return this.countdown.isLocked || this.callWait.isLocked
  }

  /** The form is left. */
  close() {
    this.countdown.stop()
    this.callWait.stop()
  }
}
