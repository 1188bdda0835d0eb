import { describe, expect, it } from 'vitest'
import { StateRegistry } from '@/screen_framework/states'
import { FilterConfig } from './FilterConfig'
import { RouterConfig } from './RouterConfig'

const tables = new RouterConfig().getTables()
const states = new StateRegistry()
states.register(tables)

describe('states', () => {
  it('are all registered, each below its parent', () => {
    expect(tables).toHaveLength(61)
    expect(states.all).toHaveLength(353)
    const orphans = states.all.filter(({ name, parent }) => name.includes('.') && !parent)
    expect(orphans).toEqual([])
  })

  it.each([
    ['/home->MAIN_TAB', 'home->MAIN_TAB'],
    ['/home-%3EMAIN_TAB', 'home->MAIN_TAB'],
    ['/zerede->MAIN_TAB/medicalGuide', 'zerede->MAIN_TAB.medicalGuide'],
    ['/ncms/famialy', 'ncms.famialy'],
    ['/ncms/famialyMember', 'ncms.famialy_member'],
    ['/satisfaction_menu/satisfaction_doctor', 'satisfaction_menu.satisfaction_doctor'],
    // The two feedback pages answer each other's names.
    ['/abouthelv/feedback', 'abouthelv_newFeedback'],
    ['/abouthelv/newFeedback', 'abouthelv_feedback'],
    ['/abouthelv/login', 'abouthelv_login'],
    ['/patient_recharge', 'wallet_card_recharge'],
    ['/wallet_card_recharge', undefined],
    ['/regist', 'regist_user'],
    ['/regist_user', undefined],
    ['/agreement', 'q_agreement'],
    ['/chang_phone', 'change_phone'],
    ['/appointment_register_password', 'appointmentRegisterPassword'],
    ['/video_interrogation', 'video_interrogation'],
    ['/clinicPaid', 'clinicPaid'],
  ])('%s leads to %s', (address, state) => {
    expect(states.atAddress(address)?.name).toBe(state)
  })

  it('fill the parts of their parent, which a parent may fill itself', () => {
    const filled = (state: string, part: string) => states.get(state)?.views[part]?.controller
    expect(filled('ncms', 'ncms_view@ncms')).toBe('MyFamilyController')
    expect(filled('ncms.out_reim', 'ncms_view@ncms')).toBe('OutReimController')
    expect(filled('ncms.out_reim', 'main_view')).toBe('NcmsMainController')
    const part = 'multiple_query_list_view@multiple_query'
    expect(states.get('multiple_query')?.views[part]?.templateUrl).toMatch(
      /multiplequery\/views\/multiple_query$/,
    )
    expect(filled('multiple_query.disease_list_query', part)).toBe('DiseaseListController')
  })
})

describe('gated states', () => {
  const entries = Object.entries(FilterConfig.viewFilter)

  it('and those entered after their chain are registered', () => {
    expect(entries).toHaveLength(88)
    const named = entries.flatMap(([state, entry]) => [state, entry!.returnView])
    expect(named.filter((name) => !states.get(name))).toEqual([])
  })
})
