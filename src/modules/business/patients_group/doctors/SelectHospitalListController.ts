/*
 * Shows the hospitals of the current city, or of its whole province, split into those that can be
 * chosen and those still to come. Each entry to the screen runs load, which takes the place from
 * Current and writes it into the shared question. The record reads the place from that question
 * when it sends its request, so the fields must be set before it is loaded. Without any place the
 * user is sent to the choice of a city instead.
 */
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { LoadedRecord } from '@/common/LoadedRecord'
import { Question } from '@/common/owner'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type ChatHospital, type ChatHospitals, MyDoctorListService } from './MyDoctorListService'

/** As the city is named that stands for the whole province. */
const WHOLE_PROVINCE = '所有医院'
/** Partners that choose the city themselves, and a public service that does. */
const [PARTNERS, SERVICE] = [['12', '4001'], '020073']

/** The hospitals of a city whose doctors can be written to. */
export class SelectHospitalListController extends Scope {
  /**
   * Null until load first runs with a known place; lists then gives two empty arrays.
   */
  hospitals: LoadedRecord<ChatHospitals> | null = null
  private readonly asked = new Question<{ province: string; city: string }>({}, 'everybody')

  constructor(
    private readonly router: Router,
    private readonly current: Current,
    private readonly service: MyDoctorListService,
    listeners: VumoListenerRegister,
  ) {
    super()
    listeners.regist({ when: 'ENTER', direction: 'both', action: () => this.load() })
  }

  /**
   * Holds without a city name, with the name that stands for all hospitals, or when the city has
   * the code of its province, as with 440000 for both.
   */
  private get isWholeProvince() {
    const { CITY_NAME, CITY_CODE, PROVINCE_CODE } = this.current.city
    return !CITY_NAME || CITY_NAME === WHOLE_PROVINCE || CITY_CODE === PROVINCE_CODE
  }
  /**
   * Falls back to the province, so it is empty only if that has no name either. The other methods
   * take an empty value as no place chosen.
   */
  get cityName() {
    const { CITY_NAME, PROVINCE_NAME } = this.current.city
    return this.isWholeProvince ? PROVINCE_NAME : CITY_NAME
  }
  get canSelectCity() {
    const { isHospitalFixed, userSource, serviceType } = this.current
    return !isHospitalFixed && !PARTNERS.includes(userSource) && serviceType !== SERVICE
  }

  /** What can be chosen, and what is still to come, each with its heading. */
  get lists() {
    const text = textsOf('select_hospital_list')
    const { openChatHospitalList, closeChatHospitalList, recommendHospitalList, isRecommend } =
      this.hospitals?.data ?? {}
    // Headings without hospitals are dropped: with no opened hospital, two recommended ones and
    // isRecommend at 1, open holds just the second entry. The recommended ones are left out unless
    // that flag is 1. The closed list isn't filtered and may be empty.
    return {
      open: [
        { name: text('open', '已开通医院'), hospitals: openChatHospitalList ?? [] },
        {
          name: text('recommended', '推荐医院'),
          hospitals: (isCode(isRecommend, 1) && recommendHospitalList) || [],
        },
      ].filter(({ hospitals }) => hospitals.length),
      closed: closeChatHospitalList ?? [],
    }
  }

  private load() {
    const { PROVINCE_CODE = '', CITY_CODE = '' } = this.current.city
    if (!this.cityName) return this.chooseCity()
    // For a whole province the city is sent empty, even if CITY_CODE holds a value, because the
    // service takes that as a question about all of the province.
    this.asked.fields = { province: PROVINCE_CODE, city: this.isWholeProvince ? '' : CITY_CODE }
    // The record is made once and reused on later entries; it then asks with the fields just set.
    if (this.hospitals) return this.hospitals.load()
    this.hospitals = new LoadedRecord<ChatHospitals>(
      'everybody',
      (...answer) => {
        // The question starts out without fields, which makes both optional, while the service
        // requires strings.
        const { province = '', city = '' } = this.asked.fields
        this.service.requestHospital(province, city, ...answer)
      },
      { question: this.asked },
    )
  }

  chooseCity() {
    // Without a city there is nothing here to come back to.
    if (!this.cityName) this.router.makeBehindCurrent()
    // Going to this screen again after the choice counts as entering it, so load runs and reads
    // the place from Current anew.
    this.router.go('multiple_city_list', { onChosen: () => this.router.go('select_hospital_list') })
  }

  open(hospitalInfo: ChatHospital) {
    this.router.go('hospital_dept_list', { hospitalInfo })
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.select_hospital_list.controller')
  .type('controller')
  .name('SelectHospitalListController')
  .params(['Router', 'Current', 'MyDoctorListService', 'VumoListenerRegister'])
  .action((...services) => new SelectHospitalListController(...services))
  .build()
