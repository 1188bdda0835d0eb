/*
 * Supplies the menu of functions that a hospital opens to its doctors. A request is answered from
 * the memory cache when the menu kept there belongs to the doctor's hospital, and otherwise from
 * the server, whose rows are turned into entries and then kept. The server decides order,
 * visibility and whether an entry is open; names, descriptions and pages come from the table here.
 */
import { isCode } from '@/common/flags'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { DoctorLoginService } from '../login/DoctorLoginService'

interface ModuleRow {
  MODULE_CODE: string
  MODULE_ORDER?: Code
  IS_VISIBLE?: Code
  IS_ENABLE?: Code
  DISABLEINFO?: string
}
export interface DoctorMenuEntry {
  name: string
  description: string
  href: 'patientScreening' | 'care_me' | 'evaluation_record'
  enable?: Code
  /** Why it is not to be had. */
  disableInfo?: string
}

/**
 * Keyed by the server's MODULE_CODE. A code without an entry here is left out of the menu, so a
 * new function needs a line here and a page in href.
 */
const menu: Partial<Record<string, Pick<DoctorMenuEntry, 'name' | 'description' | 'href'>>> = {
  ZLBR: { name: '诊疗病人', description: '您可在此诊疗或查看您诊断过的病人记录', href: 'patientScreening' },
  GZWD: { name: '关注我的', description: '查看关注您的病人列表', href: 'care_me' },
  PJJL: { name: '评价记录', description: '查看病人对您诊断的评价', href: 'evaluation_record' },
}
const { DOCTOR_MENUS_DATA } = CACHE_CONSTANTS.MEMORY_CACHE

/** What a hospital lets its doctors do in the app. */
export class DoctorHomeService {
  constructor(
    private readonly caches: CacheServiceBus,
    private readonly http: HttpServiceBus,
    private readonly doctors: DoctorLoginService,
  ) {}

  /** From the server once in a run of the app. */
  getDoctorMenuList(onReply: OnReply<DoctorMenuEntry[]>, onError: () => void) {
    // The hospital is kept beside the menu because there is one slot for all: after a menu for
    // 2101, a doctor of 2201 asks the server and replaces it.
    type Kept = { hospitalId: string; data: DoctorMenuEntry[] }
    const kept = this.caches.getMemoryCache().get<Kept>(DOCTOR_MENUS_DATA)
    // From memory, onReply runs before this method returns; from the server it runs later.
    if (kept?.hospitalId === this.doctors.doctor.hospitalId) onReply({ success: true, data: kept.data })
    else this.queryDoctorMenuList(onReply, onError)
  }

  queryDoctorMenuList(onReply: OnReply<DoctorMenuEntry[]>, onError: () => void) {
    // Fixed before the request, so the reply is kept under the hospital it was asked for even if
    // the doctor changes meanwhile.
    const { hospitalId } = this.doctors.doctor
    this.http.connect<unknown, { rows?: ModuleRow[] }>({
      url: '/AppModuleManage/action/AppModuleManageActionC.jspx',
      params: { op: 'getModuleTOAPP', USER_ROLE: '1', hospitalID: hospitalId },
      showLoading: false,
      onSuccess: ({ rows, success, message }) => {
        // Without rows nothing is kept, and the next call asks again. An empty array does count as
        // rows and is kept as an empty menu.
        if (!rows) return onReply({ success, message, data: null })
        const data = entriesOf(rows)
        this.caches.getMemoryCache().set(DOCTOR_MENUS_DATA, { hospitalId, data })
        onReply({ success: true, data })
      },
      onError,
    })
  }
}

function entriesOf(rows: ModuleRow[]): DoctorMenuEntry[] {
  const text = textsOf('doctorCenter->MAIN_TAB')
  // The order may come as text, so it is compared as numbers: "10" goes after "9". The sort
  // rearranges the reply's own array.
  return rows
    .sort((one, other) => Number(one.MODULE_ORDER) - Number(other.MODULE_ORDER))
    .flatMap(({ MODULE_CODE, IS_VISIBLE, IS_ENABLE, DISABLEINFO }) => {
      const entry = menu[MODULE_CODE]
      // An empty array makes flatMap drop the row. A closed function is not dropped, so that the
      // home page can show its disableInfo.
      if (!entry || isCode(IS_VISIBLE, 0)) return []
      return {
        name: text(`name_${MODULE_CODE}`, entry.name),
        description: text(`info_${MODULE_CODE}`, entry.description),
        href: entry.href,
        enable: IS_ENABLE,
        disableInfo: DISABLEINFO,
      }
    })
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    DoctorHomeService: DoctorHomeService
  }
}

VumoModule()
  .group('vumo.helvaran.doctor_role.home.service')
  .type('service')
  .name('DoctorHomeService')
  .params(['CacheServiceBus', 'HttpServiceBus', 'DoctorLoginService'])
  .action((...services) => new DoctorHomeService(...services))
  .build()
