import { Current } from '@/common/Current'
import type { CityRecord, HospitalRow } from '@/common/records'
import { leaveScreen, onBack } from '@/common/navigation'
import { ScrollArea } from '@/common/ScrollArea'
import { Scope } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { branchesOf, foldBranches, isBranch } from './hospital_groups'
import type { HospitalSelectorService } from './HospitalSelectorService'

/** A screen with the hospitals of a place, of which one is chosen; `HospitalRows` is its look. */
export abstract class HospitalChoice extends Scope {
  /** The branches of a group stand in one row. */
  hospitals: HospitalRow[] = []
  /** The branches of the chosen group, while they are shown. */
  showHospital: HospitalRow[] = []
  isAreaHospital = false
  cityeName = ''
  status: 'locating' | 'loading' | 'ready' | 'failed' = 'loading'
  protected currentId?: string
  /** Answers to earlier questions are dropped. */
  protected request = 0
  private rows: HospitalRow[] = []
  private readonly page = new ScrollArea(this)
  private placeOfGroup = this.page.place

  constructor(
    protected readonly current: Current,
    protected readonly appScope: AppScope,
    protected readonly selector: HospitalSelectorService,
  ) {
    super()
    onBack(() => this.back())
  }

  /** Shows the hospitals of the city that was chosen. */
  abstract load(): void
  /** Lets the user choose another city. */
  abstract backToProvince(): void
  protected abstract choose(row: HospitalRow): void

  /** A launch may fix the hospital: it alone is listed then. */
  get canSelectHospital() {
    return !this.appScope.isHospitalFixed
  }
  get canSelectCity() {
    return this.canSelectHospital
  }

  /** Codes of city and province that are equal stand for all hospitals of the province. */
  protected loadRows({ PROVINCE_CODE, PROVINCE_NAME, CITY_CODE, CITY_NAME }: CityRecord) {
    const request = ++this.request
    this.currentId = this.current.hospital.id
    this.cityeName = CITY_CODE === PROVINCE_CODE ? PROVINCE_NAME : CITY_NAME
    this.isAreaHospital = false
    this.hospitals = []
    this.status = 'loading'
    this.selector.getHospitalListData(
      PROVINCE_CODE,
      CITY_CODE,
      false,
      (rows) => {
        if (request !== this.request) return
        this.rows = rows.filter(this.canSelectHospital ? this.isOffered : this.isOfLaunch, this)
        this.hospitals = this.canSelectHospital ? foldBranches(this.rows) : this.rows
        this.status = 'ready'
      },
      () => {
        if (request === this.request) this.status = 'failed'
      },
    )
  }

  /** A group opens its branches; every other row is chosen. */
  selectHospital(row: HospitalRow) {
    if (!this.isGroup(row)) return this.choose(row)
    this.showHospital = branchesOf(row, this.rows)
    this.isAreaHospital = true
    this.placeOfGroup = this.page.place
    this.page.toTop()
  }

  isCurrent(row: HospitalRow) {
    const rows = this.isGroup(row) ? branchesOf(row, this.rows) : [row]
    return rows.some(({ HOSPITAL_ID }) => String(HOSPITAL_ID) === String(this.currentId))
  }
  isGroup(row: HospitalRow) {
    return !this.isAreaHospital && this.canSelectHospital && isBranch(row)
  }

  back() {
    if (!this.isAreaHospital) return leaveScreen()
    this.isAreaHospital = false
    this.page.to(this.placeOfGroup)
  }

  protected isOffered(_row: HospitalRow) {
    return true
  }
  private isOfLaunch({ HOSPITAL_ID }: HospitalRow) {
    const launch = this.current.launch
    return String(HOSPITAL_ID) === launch.hospitalID
  }
}
