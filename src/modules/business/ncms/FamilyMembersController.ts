/*
 * Lists the members of the household and keeps which one is chosen. Once the household is known,
 * and again when it becomes another, a new list is loaded and the choice returns to the first
 * member. Picking a name from the sheet changes the choice and moves the scroll area to that
 * member.
 */
import { LoadedList } from '@/common/LoadedRecord'
import { ScrollArea } from '@/common/ScrollArea'
import { textsOf } from '@/common/text'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type FamilyMember, FamilyMembersService } from './FamilyMembersService'
import { HouseholdPage } from './HouseholdPage'
import { chooseMember } from './Reimbursements'
import { notFoundText } from './NcmsMainController'

/** Who is insured with the household; a long list goes to the chosen one. */
export class FamilyMembersController extends HouseholdPage {
  members: LoadedList<FamilyMember> | null = null
  /**
   * A place in members.data, so it means nothing for another list.
   */
  private chosen = 0
  private readonly area = new ScrollArea(this)

  constructor(
    service: FamilyMembersService,
    private readonly message: VumoMessageService,
  ) {
    super()
    this.whenKnown(({ FAMILY_CODE }) => {
      this.chosen = 0
      this.members = new LoadedList(
        'opened',
        (onReply, onError) =>
          service.getFamilyMembers(
            FAMILY_CODE,
            (reply) => onReply({ ...reply, message: notFoundText() }),
            onError,
          ),
        { empty: notFoundText() },
      )
    })
  }

  /**
   * Shows the text for all while the list has no data, or when the chosen member's name is missing
   * or empty.
   */
  get chosenName() {
    return this.members?.data?.[this.chosen]?.NAME || textsOf('ncms')('all', '全部')
  }

  choose() {
    chooseMember(this.message, this.members?.data ?? [], (_, index) => {
      this.chosen = index
      // The third member needs an element with data-member="2" to scroll to.
      this.area.toElement(`[data-member="${index}"]`, true)
    })
  }
}

VumoModule()
  .group('vumo.helvaran.ncms.family_members.controller')
  .type('controller')
  .name('FamilyMembersController')
  .params(['FamilyMembersService', 'VumoMessageService'])
  .action((...services) => new FamilyMembersController(...services))
  .build()
