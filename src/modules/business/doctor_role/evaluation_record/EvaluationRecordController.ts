/*
 * Pages through the evaluations of the doctor who is logged in. The controller holds no more than
 * the paged rows; fetching, and judging which rows are whole, is left to the service.
 */
import { PagedRows } from '@/common/PagedRows'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type Evaluation, EvaluationRecordService } from './EvaluationRecordService'

/** What patients think of a doctor. */
export class EvaluationRecordController extends Scope {
  readonly evaluations: PagedRows<Evaluation>

  constructor(service: EvaluationRecordService) {
    super()
    // PagedRows supplies the page number and the answer to fill in; the arrow function keeps the
    // service as this.
    this.evaluations = new PagedRows('account', (page, answer) =>
      service.queryDoctorSatisfactionRecord(page, answer),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.doctor_role.evaluations.controller')
  .type('controller')
  .name('EvaluationRecordController')
  .params(['EvaluationRecordService'])
  .action((service) => new EvaluationRecordController(service))
  .build()
