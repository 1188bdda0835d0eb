/*
 * Shows the household's payments one year at a time. A known household fills the list of years and
 * selects the first; setting year then makes a new list of records for that place.
 */
import { LoadedList } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HouseholdPage, schemeYears } from './HouseholdPage'
import { type Contribution, PaymentRecordService } from './PaymentRecordService'

/** What the household paid in each year. */
export class PaymentRecordController extends HouseholdPage {
  /**
   * Newest first: a household of 2012 gives [2012, 2011, 2010].
   */
  years: number[] = []
  records: LoadedList<Contribution> | null = null
  private chosen = 0

  constructor(private readonly service: PaymentRecordService) {
    super()
    this.whenKnown((household) => {
      this.years = schemeYears(household)
      // Runs the setter, which loads the records, so years must be filled before it.
      this.year = 0
    })
  }

  /** The place of the chosen one. */
  get year() {
    return this.chosen
  }
  set year(index: number) {
    this.chosen = index
    // The setter may be used only while the household is known.
    const { FAMILY_CODE } = this.household!
    // A place outside years, as when there are none, asks with an empty year.
    const year = String(this.years[index] ?? '')
    this.records = new LoadedList(
      'opened',
      (onReply, onError) => this.service.loadPaymentRecord(FAMILY_CODE, year, onReply, onError),
      { empty: textsOf('ncms')('noKnow', '暂无数据') },
    )
  }
}

VumoModule()
  .group('vumo.helvaran.ncms.payment_record.controller')
  .type('controller')
  .name('PaymentRecordController')
  .params(['PaymentRecordService'])
  .action((service) => new PaymentRecordController(service))
  .build()
