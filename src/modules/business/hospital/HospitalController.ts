import { Current } from '@/common/Current'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { OperationMonitor } from '@/app/services/OperationMonitor'
import { late, lateForUser } from '@/common/late'
import { isMessagingBrowser } from '@/common/messaging_browser'
import type { HospitalInfo } from '@/common/records'
import { plugins } from '@/screen_framework/plugins'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { RecordOf } from '@/screen_framework/states'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoBroadcastService } from '@/vumo_framework/VumoBroadcastService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { FloatingButton } from './FloatingButton'
import type { HomeNewsService } from './HomeNewsService'
import type { Slide, SudokuEntry } from './HOSPITAL_DATA'
import { type HomeScreen, HospitalService } from './HospitalService'

const news = late('HomeNewsService', () => import('./HomeNewsService'))
const scanner = lateForUser('HomeScanner', () => import('./HomeScanner'))
const route = lateForUser('OutNavigationService', () => import('../hospital_navigation/OutNavigationService'))

declare module '@/screen_framework/states' {
  interface Opened {
    /** Offers the way back to the list of surrounding hospitals, which led here. */
    'home->MAIN_TAB': { surroundingGoBack?: boolean }
  }
}

const HOME = 'home->MAIN_TAB'

/** The current hospital and what it offers. Nearly every visit begins here, so only what it shows first is here. */
export class HospitalController extends Scope implements HomeScreen {
  hospital: HospitalInfo | null = null
  slideboxData: Slide[] = []
  sudokuData: SudokuEntry[] = []
  /** Once its code has come. */
  news: HomeNewsService | null = null
  isRefreshing = false
  private readonly opened: Partial<RecordOf<typeof HOME>>

  readonly bell = new FloatingButton('bellPosition', { width: 40, height: 44 }, 'left')
  readonly help = new FloatingButton('bellPosition1', { width: 136, height: 44 }, 'always right')
  readonly marketing = new FloatingButton('bellPosition2', { width: 80, height: 80 }, 'right')

  constructor(
    private readonly current: Current,
    private readonly router: Router,
    private readonly appScope: AppScope,
    private readonly monitor: OperationMonitor,
    private readonly hospitals: HospitalService,
    listeners: VumoListenerRegister,
    broadcasts: VumoBroadcastService,
  ) {
    super()
    this.opened = router.opened(HOME)
    hospitals.init()
    hospitals.ctrlScope = this
    listeners.regist({ focus: HOME, when: 'BEFORE_ENTER', direction: 'both', action: () => this.enter() })
    listeners.regist({ focus: HOME, when: 'LEAVE', action: () => this.news?.notices.stop() })
    broadcasts.doRegister(this, 'LoginFinish', () => news((service) => service.loadProfile()))
  }

  get canBeSelect() {
    return !this.hospitals.isHospitalSelecterBtnDisabled
  }
  get noticeNum() {
    return this.appScope.noticeNum
  }
  /** A plain browser has no scanner. */
  get canScan() {
    return isMessagingBrowser() || !!plugins().device
  }

  /** To whoever led here: the list of surrounding hospitals or the host app. */
  get goBack(): (() => void) | null {
    if (this.opened.surroundingGoBack)
      return () => {
        this.opened.surroundingGoBack = false
        this.router.go('surrounding_hospital')
      }
    const host = DeploymentConfig.BRANCH_VER_CODE === '03' && window.myObject
    return host ? () => host.goBack() : null
  }

  showHospital(modules: SudokuEntry[]) {
    const shownId = this.hospital?.id
    this.hospital = this.current.hospital
    this.slideboxData = this.hospitals.loadAdvData()
    this.sudokuData = modules
    if (this.hospital?.id !== shownId) news((service) => service.loadMarketing())
  }

  /** The buttons over the tab lie on the edges of the slides, where they hide no word or icon of the modules. */
  placeButtons(slides: { top: number; bottom: number }) {
    this.bell.restAt(slides.bottom - 44)
    this.help.restAt(slides.top)
    this.marketing.restAt(slides.bottom - 56)
  }

  // Taps

  selectHospital() {
    if (this.canBeSelect) this.router.go('hospital_selector')
  }
  viewHospitalDetail(slide: Slide | undefined = this.slideboxData[0]) {
    this.monitor.record('viewHospitalDetail')
    if (!this.hospital?.id) return
    // Only a hospital's own pictures have a text behind them.
    if (slide?.id) this.router.go('hospital_detail', { clickedAdvId: slide.id })
    else this.router.go('hospital_introduce')
  }
  toMap() {
    route((service) => service.openNavigationOut())
  }
  goScan() {
    scanner((service) => service.goScan())
  }
  openModule(entry: SudokuEntry) {
    this.hospitals.openModule(entry, true)
  }
  goToMultipleQuery() {
    const { USER_ID = '-1' } = this.current.user
    this.hospitals.addRecord({ skipRoute: 'multiple_query', hospitalID: this.hospital?.id, USER_ID })
    this.router.go('multiple_query')
  }
  goForHelp() {
    this.router.go('callAmbulance')
  }
  goToSat() {
    this.router.go('sms_quick_evaluate')
  }

  refresh() {
    // Without its code nothing has been asked yet: that happens as soon as it comes.
    if (this.news) this.news.refresh(() => (this.isRefreshing = false))
    else this.isRefreshing = false
  }

  /** Every visit shows what is stored and asks for what is new. */
  private enter() {
    for (const button of [this.bell, this.help, this.marketing]) button.restore()
    this.hospitals.updateUI()
    news((service) => {
      this.news = service
      service.load()
    })
  }
}

VumoModule()
  .group('vumo.helvaran.hospital.controller')
  .type('controller')
  .name('HospitalController')
  .params([
    'Current',
    'Router',
    'AppScope',
    'OperationMonitor',
    'HospitalService',
    'VumoListenerRegister',
    'VumoBroadcastService',
  ])
  .action((...services) => new HospitalController(...services))
  .build()
