import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { DOCTOR_ROLE } from '@/app/tabs'
import type { Code } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { DoctorLoginService } from '../doctor_role/login/DoctorLoginService'
import { type RoleRow, RoleViewService } from './RoleViewService'

const { CURRENT_CUSTOM_PATIENT } = CACHE_CONSTANTS.MEMORY_CACHE
const [DOCTOR, ORDINARY] = ['3', '4']
declare module '@/screen_framework/states' {
  interface Opened {
    role_view: { skipRoute?: 'doctorCenter' }
  }
}

/** The server lists them, but nobody acts as an outpatient or an inpatient. */
const NOT_OFFERED = ['1', '2']
const HOMES: Partial<Record<string, string>> = {
  [DOCTOR]: 'doctorHome->MAIN_TAB',
  [ORDINARY]: 'home->MAIN_TAB',
}

/** Changes between the ordinary user and the doctor that an account can act as. */
export class RoleViewController extends Scope {
  devList: RoleRow[] = []
  /** The marked row. */
  chooseID = -1
  state: 'loading' | 'ready' | 'empty' | 'failed' = 'loading'
  /** Opened from the doctor's own centre. */
  readonly rightBtn: boolean
  private readonly role: string

  constructor(
    private readonly current: Current,
    private readonly caches: CacheServiceBus,
    private readonly appScope: AppScope,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly service: RoleViewService,
    private readonly doctors: DoctorLoginService,
  ) {
    super()
    this.rightBtn = router.opened('role_view').skipRoute === 'doctorCenter'
    // A patient chosen since then knows nothing of the role.
    this.role = String(appScope.ROLE_CODE) === DOCTOR ? DOCTOR : ORDINARY
    this.load()
  }

  load() {
    this.state = 'loading'
    this.service.queryDevList(
      ({ success, data }) => {
        const rows = success ? (data?.rows ?? []) : []
        this.devList = rows.filter(({ ROLE_CODE }) => !NOT_OFFERED.includes(String(ROLE_CODE)))
        this.restoreToDefaultRole()
        this.state = this.devList.length ? 'ready' : 'empty'
        if (!rows.length) this.tell('noRole', '当前用户没有可选的角色！')
      },
      () => (this.state = 'failed'),
    )
  }

  isCurrent({ ROLE_CODE }: RoleRow) {
    return String(ROLE_CODE) === this.role
  }
  changeStyle(index: number) {
    return index === this.chooseID
  }
  restoreToDefaultRole() {
    this.chooseID = this.devList.findIndex((row) => this.isCurrent(row))
  }
  nameOf(role: Code) {
    const names: Partial<Record<string, [string, string]>> = {
      [DOCTOR]: ['doctor', '医生'],
      [ORDINARY]: ['normalPeople', '普通用户'],
    }
    return this.text(...(names[role] ?? ['unKnowPeople', '未知用户']))
  }

  goDoctorHome() {
    this.router.goTo(HOMES[DOCTOR]!)
  }

  messageClick(index: number) {
    const row = this.devList[index]
    const role = String(row.ROLE_CODE)
    this.chooseID = index
    if (this.isCurrent(row)) return void this.router.goTo(HOMES[role]!)
    const question = [
      this.text('smsChange', '确认切换至'),
      this.nameOf(role),
      this.text('roleChange', '角色？'),
    ]
    this.message.confirm({
      title: this.text('sms', '消息'),
      content: question.join(''),
      okText: this.text('change', '切换'),
      onSelect: (isOk) => {
        if (!isOk) this.restoreToDefaultRole()
        else if (role === DOCTOR) this.becomeDoctor()
        else this.become(role)
      },
    })
  }

  private becomeDoctor() {
    this.restoreToDefaultRole()
    const binding = this.doctors.checkIsBindingDoctor()
    if (binding === 0) this.take(DOCTOR_ROLE)
    else if (binding === 1) this.tell('selectRoleChange', '请选择您所在的医院再切换到医生角色！')
    else this.router.go('doctor_login')
  }

  private become(ROLE_CODE: string) {
    const { patient, user } = this.current
    const restore = () => this.restoreToDefaultRole()
    if (!Object.keys(patient).length) return this.tell('changeRoleFalse', '切换角色失败！', restore)
    this.service.updateUserRole(
      ({ success, message }) => {
        if (success) return this.take(ROLE_CODE)
        restore()
        this.message.refused({ message })
      },
      { ROLE_CODE, USER_ID: patient.USER_ID ?? user.USER_ID },
      restore,
    )
  }

  private take(role: Code) {
    this.caches.getMemoryCache().set(CURRENT_CUSTOM_PATIENT, { ...this.current.patient, ROLE_CODE: role })
    this.appScope.ROLE_CODE = role
    const home = HOMES[role]
    if (!home) return
    // No way back leads from one role into the other.
    this.router.forgetHistory()
    this.router.goTo(home)
  }

  private text(key: string, chinese: string) {
    return this.i18n.get(`role_view.${key}`, chinese)
  }
  private tell(key: string, chinese: string, onOk?: () => void) {
    const okText = this.text('iKnow', '知道了！')
    this.message.message({ title: this.text('sms', '消息'), content: this.text(key, chinese), okText, onOk })
  }
}

VumoModule()
  .group('vumo.helvaran.center.role_view.controller')
  .type('controller')
  .name('RoleViewController')
  .params([
    'Current',
    'CacheServiceBus',
    'AppScope',
    'Router',
    'VumoMessageService',
    'VumoI18nService',
    'RoleViewService',
    'DoctorLoginService',
  ])
  .action((...services) => new RoleViewController(...services))
  .build()
