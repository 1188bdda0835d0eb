import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { isSameId } from '@/common/flags'
import { isMobile, withoutCountryCode } from '@/common/identity'
import { forgetStored, SALT_TIME } from '@/common/person'
import type { CurrentUserRecord } from '@/common/records'
import { aesDecrypt, aesEncrypt } from '@/vumo_framework/cipher'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUpdateCache } from '@/vumo_framework/VumoUpdateCache'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'
import type { LoginCredentials, LoginKind } from './login_records'

const { MEMORY_CACHE: MEMORY, STORAGE_CACHE: STORAGE } = CACHE_CONSTANTS

export const salted = (secret: string | undefined, time: number) => `${secret}$$@@${time}`

/** What the last login left on the device, so that the next start logs in by itself; secrets only encrypted. */
export class CredentialService {
  constructor(
    private readonly current: Current,
    private readonly caches: CacheServiceBus,
    private readonly utils: VumoUtilsService,
    private readonly updateCache: VumoUpdateCache,
  ) {}

  get user() {
    return this.updateCache.newGetCache(this.storage.get<string>(STORAGE.USER), 'user')
  }
  get password() {
    return this.updateCache.newGetCache(this.storage.get<string>(STORAGE.PWD), 'pwd')
  }
  rememberUser(user = '') {
    this.storage.set(STORAGE.USER, aesEncrypt(user))
    this.storage.set(STORAGE.USERFLAG, true)
  }
  rememberPassword(password = '') {
    this.storage.set(STORAGE.PWD, aesEncrypt(password))
    this.storage.set(STORAGE.PWDFLAG, true)
  }
  rememberCode(code?: string) {
    this.writeSecret(STORAGE.SECURITY_CODE, code)
  }

  /** The server knows better: the user name stays. */
  forgetSecret() {
    this.rememberPassword('')
    this.rememberCode('')
    this.storage.remove(STORAGE.AUTHS_CODE)
  }

  remember(credentials: LoginCredentials, kind: LoginKind) {
    this.storage.set(STORAGE.LOGIN_TYPE, kind)
    if (kind === '2') {
      this.storage.set(STORAGE.THIRD_LOGIN_TYPE, credentials.THIRD_LOGIN_TYPE)
      this.writeSecret(STORAGE.AUTHS_CODE, credentials.AUTHS_CODE)
      this.writeSecret(STORAGE.U_ID, credentials.U_ID)
      return
    }
    const user = kind === '1' ? credentials.phone : credentials.user
    this.rememberUser(user)
    if (kind === '1') this.rememberCode(credentials.checkCode)
    else this.rememberPassword(credentials.pwd)
    this.caches.getMemoryCache().set(MEMORY.CURRENT_USER, user || undefined)
  }

  /** What a silent login needs; null when a part of it is missing. */
  read(): { kind: LoginKind; credentials: LoginCredentials } | null {
    const kind = this.storage.get<string>(STORAGE.LOGIN_TYPE)
    if (kind === '2') {
      const AUTHS_CODE = this.readSecret(STORAGE.AUTHS_CODE)
      if (!AUTHS_CODE) return null
      const credentials = {
        AUTHS_CODE,
        ENCRY_AUTHS_CODE: salted(AUTHS_CODE, this.saltTime(AUTHS_CODE, kind)),
        THIRD_LOGIN_TYPE: this.storage.get<string>(STORAGE.THIRD_LOGIN_TYPE) ?? undefined,
        U_ID: this.readSecret(STORAGE.U_ID) || undefined,
      }
      return { kind, credentials }
    }
    const { user } = this
    const secret = kind === '1' ? this.readSecret(STORAGE.SECURITY_CODE) : this.password
    if (!user || !secret) return null
    const withSalt = salted(secret, this.saltTime(user, '0'))
    return kind === '1'
      ? { kind, credentials: { phone: user, checkCode: secret, checkCodeAndSalt: withSalt } }
      : { kind: '0', credentials: { user, pwd: secret, pwdAndSalt: withSalt } }
  }

  /** The time that salts the secrets of an interactive login, kept for the silent ones that follow it. */
  newSaltTime(identifier: string, kind?: LoginKind) {
    const time = Date.now()
    this.storage.set(this.saltTimeKey(identifier, kind), time)
    return time
  }
  private saltTime(identifier: string, kind: LoginKind) {
    return this.storage.get<number>(this.saltTimeKey(identifier, kind)) ?? Date.now()
  }
  /** An authorisation code is a secret itself: its key shows the digest only. */
  private saltTimeKey(identifier: string, kind?: LoginKind) {
    return (kind === '2' ? this.utils.SecurityUtils.md5(identifier) : identifier) + SALT_TIME
  }

  /** The device holds another account's things, whether it is logged in or not. */
  isOfOther(record: CurrentUserRecord) {
    const owner = this.current.user.USER_ID ?? this.storage.get<string>(STORAGE.USER_ID)
    return !!owner && !isSameId(owner, record.USER_ID)
  }

  /** The next start logs in with another phone. */
  isOfOtherPhone(phone = '') {
    const { user, phone: own = user } = this.read()?.credentials ?? {}
    return !!own && isMobile(own) && withoutCountryCode(own) !== withoutCountryCode(phone)
  }

  /** Whoever was here before and is not this user leaves nothing behind. */
  forgetOthers(record: CurrentUserRecord, credentials: LoginCredentials = {}, kind?: LoginKind) {
    if (!this.isOfOther(record)) return false
    const identifier = { '0': credentials.user, '1': credentials.phone, '2': credentials.AUTHS_CODE }[
      kind ?? '0'
    ]
    const key = identifier && this.saltTimeKey(identifier, kind)
    const time = key && this.storage.get<number>(key)
    this.forget()
    if (time) this.storage.set(key, time)
    return true
  }

  forget() {
    forgetStored(this.caches)
  }

  private get storage() {
    return this.caches.getStorageCache()
  }

  private writeSecret(key: string, secret = '') {
    this.storage.set(key, aesEncrypt(secret))
  }
  private readSecret(key: string) {
    const value = this.storage.get<string>(key) ?? ''
    // What an earlier install left; the next login stores it encrypted.
    if (value.startsWith('\\')) return this.updateCache.decrypt(value)
    try {
      return aesDecrypt(value)
    } catch {
      return ''
    }
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    CredentialService: CredentialService
  }
}

VumoModule()
  .group('vumo.helvaran.login.credential.service')
  .type('service')
  .name('CredentialService')
  .params(['Current', 'CacheServiceBus', 'VumoUtilsService', 'VumoUpdateCache'])
  .action((...services) => new CredentialService(...services))
  .build()
