import dayjs from 'dayjs'
import { LoadedList, type OnReply } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import type { FamilyMember } from './FamilyMembersService'
import { HouseholdPage, schemeYears } from './HouseholdPage'
import type { Household } from './MyFamilyService'

export interface Reimbursement {
  HOSPITAL_NAME?: string
  /** Of the visit, or of the day on which the stay began. */
  VISIT_DATE?: string
  DIAGNOSIS?: string
  TOTAL_COST?: string | number
  /** What the scheme has paid of it. */
  REIMBURSED?: string | number
}

export interface ReimbursementQuery {
  code: string
  year: string
  /** Empty: the whole household. */
  idNo: string
  /** Empty: the whole year. */
  date: string
}

export type DatePart = 'year' | 'month' | 'day'

/** Offers the members' names; nothing happens when the user wants none of them. */
export function chooseMember(
  message: VumoMessageService,
  members: FamilyMember[],
  onChosen: (member: FamilyMember, index: number) => void,
) {
  message.actionsheet({
    buttons: members.map(({ NAME = '' }) => ({ text: NAME })),
    cancelButton: true,
    onClick: (index) => members[index] && onChosen(members[index], index),
  })
}

const twoDigits = (number: number) => String(number).padStart(2, '0')
const upTo = (last: number) => Array.from({ length: last }, (_, index) => index + 1)

/** What the scheme has paid back to a member in a year, or for one day of it. */
export abstract class Reimbursements extends HouseholdPage {
  records: LoadedList<Reimbursement> | null = null
  member: FamilyMember | null = null
  year = ''
  month = ''
  day = ''

  /** What to say when there is nothing. */
  abstract readonly nothing: string
  protected abstract load(
    query: ReimbursementQuery,
    onReply: OnReply<Reimbursement[]>,
    onError: () => void,
  ): void

  constructor(private readonly message: VumoMessageService) {
    super()
  }

  protected open({ FAMILY_YEAR, FAMILY_DATA }: Household) {
    Object.assign(this, { member: FAMILY_DATA[0] ?? null, year: FAMILY_YEAR.slice(0, 4), month: '', day: '' })
    this.query()
  }

  get memberName() {
    return this.member?.NAME || textsOf('ncms')('all', '全部')
  }
  chooseMember() {
    chooseMember(this.message, this.household?.FAMILY_DATA ?? [], (member) => {
      this.member = member
      // What is listed belongs to the one before.
      this.records = null
    })
  }

  /** What can be chosen; a day only of a month. */
  choicesOf(part: DatePart) {
    const text = textsOf('ncms')
    const days = () => dayjs(`${this.year}-${this.month}-01`).daysInMonth()
    const [numbers, unit] = {
      year: () => [schemeYears(this.household!).reverse(), text('year', '年')] as const,
      month: () => [upTo(12), text('month', '月')] as const,
      day: () => [this.month ? upTo(days()) : [], text('date', '日')] as const,
    }[part]()
    return numbers.map((number) => ({ value: twoDigits(number), text: `${number}${unit}` }))
  }
  chooseDate(part: DatePart, value: string) {
    this[part] = value
    // The month may be shorter than the one before.
    if (!this.choicesOf('day').some((day) => day.value === this.day)) this.day = ''
  }

  query() {
    const text = textsOf('ncms')
    const tell = (content: string) =>
      this.message.message({ title: text('duang', '提示'), content, okText: text('ok', '知道了') })
    const { household, year, month, day } = this
    if (!household) return
    if (month && !day) return void tell(text('pleassDoDate', '请完善就诊日期!'))
    const query = {
      code: household.FAMILY_CODE,
      year,
      idNo: this.member?.ID_NO ?? '',
      date: day && `${year}-${month}-${day}`,
    }
    // A new one each time: what was found for somebody else is gone at once.
    const records = new LoadedList<Reimbursement>(
      'opened',
      (onReply, onError) =>
        this.load(
          query,
          (reply) => {
            onReply(reply)
            if (reply.success && !reply.data?.length && this.records === records) tell(this.nothing)
          },
          onError,
        ),
      { empty: text('noKnow', '暂无数据') },
    )
    this.records = records
  }
}
