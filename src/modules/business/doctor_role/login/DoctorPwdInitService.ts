/*
 * Holds the doctor who logged in with a first password and sends the two requests for a new one:
 * the code for the phone and the change itself. The login screen fills first, the password screen
 * reads it and empties it through forgetPerson when it is left. The check of a new password's
 * length stands apart and uses no state.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { Current } from '@/common/Current'
import type { KeepsPerson } from '@/common/person'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { RsaUtilService } from '../../login/RsaUtilService'
import { DOCTORS } from './DoctorLoginService'

interface PasswordChange {
  doctorUser: string
  doctorPwdOld: string
  hospitalId: string
  password: string
  /** What the phone got, and its number. */
  code?: string
  phoneNum?: string
}
/**
 * FLAG decides whether the password was taken: 0 and above is a yes, -1 is a no. Without data the
 * number is NaN, which compares as a no.
 */
type Reply = ServerResult<{ FLAG?: Code } | null>

/** Passwords of doctors. */
export class DoctorPwdInitService implements KeepsPerson {
  /** Who has logged in with a first password: no history may keep it. */
  first: Omit<PasswordChange, 'password' | 'code'> & { phoneNum: string } = nobody()

  constructor(
    private readonly current: Current,
    private readonly caches: CacheServiceBus,
    private readonly http: HttpServiceBus,
    private readonly rsa: RsaUtilService,
  ) {}

  forgetPerson() {
    // Puts a new object in place of the old one, so a copy or reference that a running request
    // holds is not changed.
    this.first = nobody()
  }

  updateDoctorPwd(change: PasswordChange, onReply: (reply: Reply) => void) {
    // A change without a code also goes out without the number: code && phoneNum gives the empty
    // string then.
    const { code = '', phoneNum = '' } = change
    this.http.connect<{ FLAG?: Code } | null>({
      url: DOCTORS,
      params: {
        op: 'updateDoctorPwd',
        // Who was logged in without typing anything has no login name.
        USER_CODE:
          this.caches.getMemoryCache().get(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_USER) ||
          this.current.user.PHONE_NUMBER,
        DOCTOR_CODE: change.doctorUser,
        HOSPITAL_ID: change.hospitalId,
        DOCTOR_PASSWORDNEW: this.rsa.getRsaResult(change.password),
        DOCTOR_PASSWORDOLD: this.rsa.getRsaResult(change.doctorPwdOld),
        PHONE_NUMBER: code && phoneNum,
        SECURITY_CODE: code,
      },
      onSuccess: onReply,
    })
  }
  /** The password has been taken. */
  isAccepted = ({ success, data }: Reply) => success && Number(data?.FLAG) > -1

  /**
   * Takes the hospital and the number from first, so it has to run before forgetPerson.
   */
  getValiteCode(onReply: (reply: ServerResult) => void, onSettled: () => void) {
    this.http.connect({
      url: DOCTORS,
      params: {
        op: 'sendRegCheckCode',
        HOSPITAL_ID: this.first.hospitalId,
        PHONE_NUMBER: this.rsa.getRsaResult(this.first.phoneNum),
        modId: '10001',
        messageType: '3',
      },
      onSuccess: onReply,
      onSettled,
    })
  }
}

/** Of these texts the one that says what is wrong with a new password. */
export function complaintAbout(password: string, missing: string, tooLong: string, tooShort: string) {
  // From 6 to 16 characters pass and give the empty string, meaning no complaint; 5 are too short
  // and 17 too long. The empty password is tested first, or it would be called too short.
  if (!password) return missing
  if (password.length > 16) return tooLong
  return password.length < 6 ? tooShort : ''
}

/**
 * A function, so that each reset gets an object of its own. It has to be defined before a service
 * is made, because the initial value of first calls it.
 */
const nobody = () => ({ doctorUser: '', doctorPwdOld: '', hospitalId: '', phoneNum: '' })

declare module '@/screen_framework/injector' {
  interface Injectables {
    DoctorPwdInitService: DoctorPwdInitService
  }
}

VumoModule()
  .group('vumo.helvaran.doctor_role.pwd_init.service')
  .type('service')
  .name('DoctorPwdInitService')
  .params(['Current', 'CacheServiceBus', 'HttpServiceBus', 'RsaUtilService'])
  .action((...services) => new DoctorPwdInitService(...services))
  .build()
