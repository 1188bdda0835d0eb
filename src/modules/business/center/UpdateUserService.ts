import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { Current } from '@/common/Current'
import { birthDateOf, isMobile } from '@/common/identity'
import type { CustomPatient } from '@/common/records'
import { withoutGaps } from '@/common/requests'
import { attempt } from '@/screen_framework/exception'
import { Live } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'
import { CustomPatientService } from './CustomPatientService'

/** Brings the current patient in line with the server. */
export class UpdateUserService extends Live {
  scope: { searchInit?: () => void } = {}

  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly utils: VumoUtilsService,
    private readonly patients: CustomPatientService,
  ) {
    super()
  }

  /** The patient's cards are those of another hospital. */
  forgetCards() {
    this.patients.forgetCards()
  }

  /** Calls back in every case; without a reply when the network failed: the patient stays, without cards. */
  selectedCustomPatient(
    userId: string,
    hospitalId: string,
    onDone: (reply?: ServerResult<CustomPatient[] | undefined>) => void,
  ) {
    const isStillAsked = this.current.mark('user', 'hospital', 'patient')
    const onFail = () => {
      if (isStillAsked()) this.patients.loseCards()
      onDone()
    }
    this.http.connect<CustomPatient[] | undefined>({
      url: '/center/action/CustomPatientAction.jspx',
      params: { op: 'selectedCustomPatient', userId, hospitalId, sourceFlag: 'HOME' },
      showLoading: false,
      onSuccess: (reply) => {
        if (isStillAsked()) attempt(() => this.patients.makeCurrent(this.renewed(withoutGaps(reply.data)[0])))
        onDone(reply)
      },
      onError: onFail,
      onStopped: onFail,
    })
  }

  /** The birth date in an ID number, today's when there is none; no value without a number. */
  convertIdNo(idNo?: string) {
    return idNo ? birthDateOf(idNo) || this.utils.DateUtils.getDate('YYYY-MM-DD') : undefined
  }
  getValiteCode(phone = '') {
    const isRight = isMobile(phone.trim())
    if (!phone.trim()) this.PHONEisNulls()
    else if (!isRight) this.refuse('phoneLangIsFalse', '手机号格式或长度错误！')
    return isRight
  }
  PHONEisNulls() {
    this.refuse('phoneNotNull', '手机号不能为空！')
  }
  private refuse(key: string, text: string) {
    this.message.broadcast({ content: this.i18n.get(`add_patient_info.${key}`, text) })
  }
  updateView() {
    this.scope.searchInit?.()
  }

  /** The record itself stays, so that screens which hold it show the new patient, with nothing of the old one. */
  private renewed(patient?: CustomPatient) {
    if (!patient) return null
    const key = CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_CUSTOM_PATIENT
    const record = this.caches.getMemoryCache().get<CustomPatient>(key) ?? {}
    for (const field of Object.keys(record)) delete record[field as keyof CustomPatient]
    return Object.assign(record, patient)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    UpdateUserService: UpdateUserService
  }
}

VumoModule()
  .group('vumo.helvaran.center.update_user.service')
  .type('service')
  .name('UpdateUserService')
  .params([
    'Current',
    'HttpServiceBus',
    'CacheServiceBus',
    'VumoMessageService',
    'VumoI18nService',
    'VumoUtilsService',
    'CustomPatientService',
  ])
  .action((...services) => new UpdateUserService(...services))
  .build()
