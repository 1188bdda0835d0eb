import { DeploymentConfig } from '@/app/DeploymentConfig'
import { Current } from '@/common/Current'
import { isWoman } from '@/common/identity'
import { LoadedRecord } from '@/common/LoadedRecord'
import { leaveScreen, onBack } from '@/common/navigation'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoEffectService } from '@/vumo_framework/VumoEffectService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { LoginService } from '../login/LoginService'
import { BODY_POSITION, type BodyRegion, type Figure } from './BODY_POSITION'
import { partOf, regionAt } from './body_map'
import type { TouchedRegions } from './TriagePicService'
import { TriagePicService } from './TriagePicService'

const FIGURES: Figure[] = ['man', 'woman', 'child']
/** In px, of the bars at the window's upper and lower edge. */
const [TOP, BOTTOM] = [45, 50]

/** A body on which the user touches where it hurts. */
export class TriagePicController extends Scope {
  readonly regions: LoadedRecord<TouchedRegions>
  figure: Figure
  side: 'front' | 'back' = 'front'
  touched: BodyRegion | null = null
  /** What was touched last, or chosen in the list. */
  private part?: string

  constructor(
    private readonly router: Router,
    current: Current,
    service: TriagePicService,
    login: LoginService,
    { ClickEffect }: VumoEffectService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.figure = isWoman(current.patient.SEX) ? 'woman' : 'man'
    this.regions = new LoadedRecord('everybody', (onReply, onError) => service.dealData(onReply, onError))
    listeners.regist({
      when: 'AFTER_ENTER',
      direction: 'both',
      action: () =>
        ClickEffect.addCircleEffect({
          onBefore: ({ top }) => top >= TOP && top <= innerHeight - BOTTOM,
          onFinish: () => this.touched && this.openSymptoms(this.touched),
        }),
    })
    listeners.regist({ when: 'BEFORE_LEAVE', action: () => ClickEffect.removeCircleEffect() })
    onBack(() => {
      const host = DeploymentConfig.BRANCH_VER_CODE === '03' && login.fromVarnel && window.myObject
      if (host) host.goBack?.()
      else leaveScreen()
    })
  }

  /** The place of the figure among those to choose from. */
  get figureIndex() {
    return FIGURES.indexOf(this.figure)
  }
  set figureIndex(index) {
    this.figure = FIGURES[index]
    this.show('front')
  }
  get picture() {
    return `resource/images/triage/${this.figure}_${this.side === 'front' ? 'f' : 'b'}.svg`
  }
  get polygons() {
    return BODY_POSITION[this.figure][this.side]
  }

  turn() {
    this.show(this.side === 'front' ? 'back' : 'front')
  }
  /** What was touched on the picture before does not open any more. */
  private show(side: 'front' | 'back') {
    this.side = side
    this.touched = null
  }

  /** A tap at a point of the picture; the list opens when its circle has faded. */
  tap(x: number, y: number) {
    const region = regionAt(this.polygons, this.regions.data?.[this.side] ?? [], x, y)
    if (region) this.touched = region
  }

  /** Without a region: all parts, as they were left. */
  openSymptoms(region?: BodyRegion) {
    this.touched = null
    if (region) this.part = partOf(region.BODY_NAME)
    this.router.go('bodySymptomList', {
      figure: this.figure,
      title: region?.BODY_NAME,
      part: this.part,
      onPart: (part) => (this.part = part),
    })
  }
}

VumoModule()
  .group('vumo.helvaran.triagePic.controller')
  .type('controller')
  .name('TriagePicController')
  .params([
    'Router',
    'Current',
    'TriagePicService',
    'LoginService',
    'VumoEffectService',
    'VumoListenerRegister',
  ])
  .action((...services) => new TriagePicController(...services))
  .build()
