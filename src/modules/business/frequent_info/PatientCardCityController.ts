/*
 * Offers cities by province and writes the chosen one into the form of the card being added, then
 * closes the screen. CityChoice holds the provinces and the chosen index; this class supplies the
 * province already in the form and handles the choice.
 */
import { leaveScreen } from '@/common/navigation'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CityChoice } from '../multiplequery/CityChoice'
import { type CityRow, MultipleQueryCityService } from '../multiplequery/MultipleQueryCityService'
import { AddCardForm } from './AddCardForm'

/** The city of the hospital that a card is added at. */
export class PatientCardCityController extends CityChoice {
  private readonly form: AddCardForm

  constructor(cities: MultipleQueryCityService, router: Router) {
    super(cities)
    // Without a form from the opener, a blank one takes the choice and no other screen sees it.
    this.form = router.opened('patient_card_city').form ?? new AddCardForm(null)
    // provinceName reads the form, so the form is set before loading starts.
    this.load()
  }

  protected get provinceName() {
    return this.form.area.PROVINCE_NAME
  }

  selectCity({ CITY_CODE, CITY_NAME, PROVINCE_CODE, PROVINCE_NAME }: CityRow) {
    // The row for all hospitals of a province does not name it.
    const province = PROVINCE_NAME ? { PROVINCE_CODE, PROVINCE_NAME } : this.provinces[this.provinceIdx]
    this.form.setCity({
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
  .params(['MultipleQueryCityService', 'Router'])
  .action((...services) => new PatientCardCityController(...services))
  .build()
