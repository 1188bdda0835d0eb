/*
 * Loads the household of the current user into one record that the pages read through their
 * parent, and maps the open page to a number. Loading takes two requests: the family by ID number
 * and name, then its members by family code. The record gets a single reply for both, so the pages
 * never see a household whose members are still being asked for.
 */
import { Current } from '@/common/Current'
import { LoadedRecord, type OnReply } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { FamilyMembersService } from './FamilyMembersService'
import { type Household, MyFamilyService } from './MyFamilyService'

/**
 * The order sets the numbers used by page, and the first entry is also the target handed to login.
 */
const PAGES = [
  'ncms.famialy',
  'ncms.famialy_member',
  'ncms.payment_record',
  'ncms.out_reim',
  'ncms.hosp_reimbursement',
] as const

/** What the server says when the scheme's own one does not answer. */
const UNREACHABLE = '远程请求失败'

/**
 * A function, so that the text is looked up at each use and not once when the module loads.
 */
export const notFoundText = () => textsOf('ncms')('sorry', '对不起，你绑定的身份证无效，不能使用该功能!')

/** The rural insurance of the household that the account's owner belongs to; all pages share what is known of it. */
export class NcmsMainController extends Scope {
  readonly household: LoadedRecord<Household>

  constructor(
    private readonly families: MyFamilyService,
    private readonly members: FamilyMembersService,
    readonly current: Current,
    private readonly router: Router,
  ) {
    super()
    this.household = new LoadedRecord('account', (...answers) => this.find(...answers), {
      empty: notFoundText(),
    })
  }

  /**
   * A route outside the list gives -1 from findIndex, which becomes 0.
   */
  get page() {
    return Math.max(
      0,
      PAGES.findIndex((name) => name === this.router.name),
    )
  }
  set page(index: number) {
    this.router.go(PAGES[index])
  }

  /** The household is that of the account's owner. */
  toLogin() {
    this.router.go('login', { target: { state: PAGES[0] } })
  }

  private find(onReply: OnReply<Household>, onError: () => void) {
    const { NAME, ID_NO } = this.current.user
    // Without a name or ID number nothing is asked; the record ends up empty and shows its empty
    // text.
    if (!NAME || !ID_NO) return onReply({ success: true, data: null })
    this.families.getUserInfo(
      ID_NO,
      NAME,
      ({ success, message, data }) => {
        if (!success) {
          // Told apart by the exact wording of the message, so the constant must match it
          // character for character.
          const isUnreachable = message === UNREACHABLE
          const text = isUnreachable ? textsOf('ncms')('goOnFalse', '连接新农合服务器失败。') : notFoundText()
          return onReply({ success, message: text, data: null })
        }
        const family = data?.info?.rows?.[0]
        // Only the first row counts, and without a family code the members could not be asked for.
        if (!family?.FAMILY_CODE) return onReply({ success, data: null })
        const { FAMILY_CODE } = family
        // A missing year becomes '', from which schemeYears makes an empty list.
        const show = (FAMILY_DATA: Household['FAMILY_DATA']) =>
          onReply({
            success,
            data: { ...family, FAMILY_CODE, FAMILY_YEAR: String(data?.year ?? ''), FAMILY_DATA },
          })
        // Both outcomes must end in show, or the record would stay unanswered. A household whose
        // members cannot be loaded is still shown, with none.
        this.members.getFamilyMembers(
          FAMILY_CODE,
          (reply) => show((reply.success && reply.data) || []),
          () => show([]),
        )
      },
      onError,
    )
  }
}

VumoModule()
  .group('vumo.helvaran.ncms.main.controller')
  .type('controller')
  .name('NcmsMainController')
  .params(['myFamilyService', 'FamilyMembersService', 'Current', 'Router'])
  .action((...services) => new NcmsMainController(...services))
  .build()
