/*
 * Builds a table from chain id to the filters a request has to pass, and registers it as a
 * service. The imports without names run the filter modules, whose builder calls register the
 * filters under the names listed in params below. The injected filters reach the constructor,
 * which arranges the same instances into several chains, so the state a filter keeps for a waiting
 * request is shared by the chains that contain it.
 */
import type { FilterDef } from '@/vumo_framework/FilterChainInvoker'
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
  /**
   * The type is inferred from the assignment in the constructor; an annotation with plain string
   * keys would lose the literal ids that ChainId is made of.
   */
  readonly chains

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
    const all = (...chain: FilterDef[]) => ({ chain })
    // Order matters here: one id leads through hospital, user, patient and another through user,
    // patient, hospital, with the same three filters.
    this.chains = {
      SELECT_HOSPITAL_FILTER: all(hospital),
      SELECT_CUSTOM_PATIENT: all(patient),
      USER_LOGIN_FILTER: all(user),
      USER_LOGIN_AND_SELECT_HOSPITAL_FILTER: all(user, hospital),
      USER_LOGIN_AND_SELECT_CUSTOM_PATIENT_FILTER: all(user, patient),
      USER_LOGIN_AND_SELECT_HOSPITAL_AND_SELECT_CUSTOM_PATIENT_FILTER: all(hospital, user, patient),
      USER_LOGIN_AND_SELECT_CUSTOM_PATIENT_FILTER_AND_SELECT_HOSPITAL: all(user, patient, hospital),
      USER_LOGIN_AND_SELECT_HOSPITAL_AND_SELECT_CUSTOM_PATIENT_AND_SELECT_CARD_FILTER: all(
        hospital,
        user,
        patient,
        card,
      ),
      USER_LOGIN_AND_SELECT_HOSPITAL_AND_SELECT_CUSTOM_PATIENT_AND_SELECT_PHYSICAL_CARD_FILTER: all(
        hospital,
        user,
        patient,
        physicalCard,
      ),
      VN_CITY_CUSTOMIZED: all(varnel),
      START_FIRST_PAGE: all(firstPage),
      USER_INFORMATION_USER_LOGIN_FILTER: all(user, account),
      USER_INFORMATION_USER_LOGIN_AND_SELECT_CUSTOM_PATIENT: all(user, account, patient),
    }
  }

  getChains() {
    return this.chains
  }
}

export type ChainId = keyof FilterChainRegister['chains']

// The names in params must follow the order of the constructor's parameters. Those are all typed
// FilterDef, so two swapped names would still fit and put the wrong filter into the chains.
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
