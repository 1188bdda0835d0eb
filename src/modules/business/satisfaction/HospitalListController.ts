import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { LoadedList } from '@/common/LoadedRecord'
import { ScrollArea } from '@/common/ScrollArea'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalDoctorService } from './HospitalDoctorService'
import { HospitalHospitalService } from './HospitalHospitalService'
import { HospitalListService } from './HospitalListService'
import { prepareSurvey } from './HospitalMenuController'
import { type InpatientSurveyRecord, readRefusal } from './stay_survey'
import type { Side } from './SurveyMenu'

/** Stays to rate; some hospitals let patients look for theirs by its number. */
export class HospitalListController extends Scope {
  /** What is searched for. */
  number = ''
  canSearch = false
  readonly sending = new Sending()
  readonly records: LoadedList<InpatientSurveyRecord>
  private readonly area = new ScrollArea(this)

  constructor(
    private readonly router: Router,
    current: Current,
    private readonly message: VumoMessageService,
    service: HospitalListService,
    private readonly doctor: HospitalDoctorService,
    private readonly hospital: HospitalHospitalService,
  ) {
    super()
    this.records = new LoadedList(
      'person',
      (onReply, onError) =>
        service.queryItems(
          this.number,
          current.hospital.id,
          (reply) => {
            const { text, canSearch } = readRefusal(reply.message)
            if (!onReply({ ...reply, message: text })) return
            if (!this.number)
              this.canSearch = reply.success ? isCode(reply.data?.[0]?.inHospitalNoPwd, 1) : canSearch
            if (!reply.success && this.records.data?.length && this.$isShown) this.tell(text)
            this.area.toTop()
          },
          onError,
        ),
      {
        empty: textsOf('satisfaction_hospital_list')('empty', '没有可评价的住院记录'),
        onClear: () => (this.number = ''),
      },
    )
  }

  private tell(content: string) {
    this.message.message({ title: textsOf('commonText')('warmTipMsg', '温馨提示'), content })
  }

  isRated(side: Side, stay: InpatientSurveyRecord) {
    return this[side].isRated(stay)
  }

  open(side: Side, stay: InpatientSurveyRecord) {
    this.sending.start(() =>
      prepareSurvey(this.message, this[side], stay, (items) =>
        this.router.go(`satisfaction_hospital_menu.hospital_${side}`, { data: stay, items }),
      ),
    )
  }
  /** Whoever has rated the hospital alone sees what they said. */
  openStay(stay: InpatientSurveyRecord) {
    const isHospitalOnly = !this.doctor.isRated(stay) && this.hospital.isRated(stay)
    this.open(isHospitalOnly ? 'hospital' : 'doctor', stay)
  }
}

VumoModule()
  .group('vumo.helvaran.satisfaction.hospitalList.controller')
  .type('controller')
  .name('HospitalListController')
  .params([
    'Router',
    'Current',
    'VumoMessageService',
    'HospitalListService',
    'HospitalDoctorService',
    'HospitalHospitalService',
  ])
  .action((...services) => new HospitalListController(...services))
  .build()
