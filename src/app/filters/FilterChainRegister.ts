import type { FilterChains, FilterDef } from '@/vumo_framework/FilterChainInvoker'
import { VumoModule } from '@/vumo_framework/VumoModule'
import './HospitalFilterDef'
import './UserFilterDef'
import './SelectCustomPatientDef'
import './SelectCardDef'
import './VarnelCustomized'
import './SelectPhysicalCardDef'
import './StartFirstPage'
import './UserInfFilterDef'

/** Names combinations of preconditions, in the order in which the user is led through them. */
class FilterChainRegister {
  readonly chains: FilterChains

  constructor(
    hospital: FilterDef,
    user: FilterDef,
    patient: FilterDef,
    card: FilterDef,
    varnel: FilterDef,
    physicalCard: FilterDef,
    firstPage: FilterDef,
    account: FilterDef,
  ) {
    const chains = {
      SELECT_HOSPITAL_FILTER: [hospital],
      SELECT_CUSTOM_PATIENT: [patient],
      USER_LOGIN_FILTER: [user],
      USER_LOGIN_AND_SELECT_HOSPITAL_FILTER: [user, hospital],
      USER_LOGIN_AND_SELECT_CUSTOM_PATIENT_FILTER: [user, patient],
      USER_LOGIN_AND_SELECT_HOSPITAL_AND_SELECT_CUSTOM_PATIENT_FILTER: [hospital, user, patient],
      USER_LOGIN_AND_SELECT_CUSTOM_PATIENT_FILTER_AND_SELECT_HOSPITAL: [user, patient, hospital],
      USER_LOGIN_AND_SELECT_HOSPITAL_AND_SELECT_CUSTOM_PATIENT_AND_SELECT_CARD_FILTER: [
        hospital,
        user,
        patient,
        card,
      ],
      USER_LOGIN_AND_SELECT_HOSPITAL_AND_SELECT_CUSTOM_PATIENT_AND_SELECT_PHYSICAL_CARD_FILTER: [
        hospital,
        user,
        patient,
        physicalCard,
      ],
      VN_CITY_CUSTOMIZED: [varnel],
      START_FIRST_PAGE: [firstPage],
      USER_INFORMATION_USER_LOGIN_FILTER: [user, account],
      USER_INFORMATION_USER_LOGIN_AND_SELECT_CUSTOM_PATIENT: [user, account, patient],
    }
    this.chains = Object.fromEntries(Object.entries(chains).map(([id, chain]) => [id, { chain }]))
  }

  getChains() {
    return this.chains
  }
}

VumoModule()
  .group('vumo.helvaran.filters')
  .type('service')
  .name('FilterChainRegister')
  .params([
    'HospitalFilterDef',
    'UserFilterDef',
    'SelectCustomPatientDef',
    'SelectCardDef',
    'VarnelCustomized',
    'SelectPhysicalCardDef',
    'StartFirstPage',
    'UserInfFilterDef',
  ])
  .action((...filters) => new FilterChainRegister(...filters))
  .build()
