import type { ServerResult } from '@/app/HttpServiceBusService'
import type { HospitalInfo, HospitalRow, UrlInfoParams } from '@/common/records'
import { Live, type Scope } from '@/screen_framework/scope'
import type { FilterChainInvoker } from '@/vumo_framework/FilterChainInvoker'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { Slide, SudokuEntry } from './HOSPITAL_DATA'

/** What the home tab shows of the current hospital. */
export interface HomeScreen extends Scope {
  hospitalInfo: Partial<Pick<HospitalInfo, 'name' | 'address' | 'level'>>
  slideboxData: Slide[]
  sudokuData: SudokuEntry[]
  /** The entries from the fifth on. */
  sudokuDataList: SudokuEntry[]
  updateSlideboxImage?: () => void
}

/** The current hospital's modules and how they open. */
export class HospitalService extends Live {
  hasLogin = false
  /** The home tab's screen, once it has been built. */
  ctrlScope: HomeScreen | null = null
  clickedAdvId: string | null = null
  /** The hospital is fixed: nothing opens the chooser. */
  isHospitalSelecterBtnDisabled = false
  filterChainInvoker?: FilterChainInvoker
  /** One shot: the next patient selection follows a switch of hospital. */
  hosSelectCustomPatient = false
  hosQueryNum = false
  /** A scanned invitation: the group and the user's messaging account. */
  tid?: string
  yxUser?: string
  hospitalWebUrl?: string

  /** The grid before anything was asked of the server. */
  loadSudokuData(): SudokuEntry[] {
    return []
  }
  /** null when no hospital is current. */
  updateSudokuData(): SudokuEntry[] | null {
    return null
  }
  updateUI() {}
  loadAdvData(): Slide[] {
    return []
  }
  openModule(_entry: SudokuEntry, _showMessage = false) {}
  toAppointDoctorPage() {}
  /** Every reply, successful or not, with the values under their names. */
  getParamValueByName<T = Record<string, string | number | undefined>>(
    _hospitalId: string,
    _names: string,
    _onReply: (reply: ServerResult<T>) => void,
  ) {}
  scanCode(_pageAddress: string, _onText: (text: string) => void) {}
  getScanInfo(
    _person: { phoneNum?: string; patientName?: string },
    _onReply: (reply: ServerResult) => void,
  ) {}
  addRecord(_record: { skipRoute: string; hospitalID?: string; USER_ID: string }) {}
  queryCurrentHospital(
    _launch: UrlInfoParams,
    _onReply: (reply: ServerResult<{ rows: HospitalRow[] }>) => void,
  ) {}
  setHospitalSelecterBtnDisabled(isDisabled: boolean) {
    this.isHospitalSelecterBtnDisabled = isDisabled
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HospitalService: HospitalService
  }
}

VumoModule()
  .group('vumo.helvaran.hospital.service')
  .type('service')
  .name('HospitalService')
  .action(() => new HospitalService())
  .build()
