import { leaveScreen } from '@/common/navigation'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CityChoice } from '../multiplequery/CityChoice'
import { type CityRow, MultipleQueryCityService } from '../multiplequery/MultipleQueryCityService'
import { PatientCardService } from './PatientCardService'

/** The city of the hospital that a card is added at. */
export class PatientCardCityController extends CityChoice {
  constructor(
    cities: MultipleQueryCityService,
    private readonly service: PatientCardService,
  ) {
    super(cities)
    this.load()
  }

  protected get provinceName() {
    return this.service.scopeAdd.area.PROVINCE_NAME
  }

  selectCity({ CITY_CODE, CITY_NAME, PROVINCE_CODE, PROVINCE_NAME }: CityRow) {
    // The row for all hospitals of a province does not name it.
    const province = PROVINCE_NAME ? { PROVINCE_CODE, PROVINCE_NAME } : this.provinces[this.provinceIdx]
    this.service.scopeAdd.setCity({
      CITY_CODE,
      CITY_NAME,
      PROVINCE_CODE: province.PROVINCE_CODE,
      PROVINCE_NAME: province.PROVINCE_NAME,
    })
    leaveScreen()
  }
}

VumoModule()
  .group('vumo.helvaran.frequent_info.patient_card_city.controller')
  .type('controller')
  .name('PatientCardCityController')
  .params(['MultipleQueryCityService', 'PatientCardService'])
  .action((...services) => new PatientCardCityController(...services))
  .build()
