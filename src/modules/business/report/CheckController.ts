import type { PageAnswer } from '@/common/PagedRows'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CheckService } from './CheckService'
import type { ExamRecord } from './legacy_reports'
import { LegacyList, type LegacyServices } from './LegacyList'

/** Exam reports of the current hospital. */
export class CheckController extends LegacyList<ExamRecord> {
  constructor(
    private readonly service: CheckService,
    services: LegacyServices,
  ) {
    super(services)
  }

  protected dateOf({ EXAM_DATE_TIME }: ExamRecord) {
    return EXAM_DATE_TIME
  }
  protected load(page: number, answer: PageAnswer<ExamRecord>) {
    this.service.loadData(
      page,
      this.answers((reply) => {
        if (reply.success) this.take(page, reply, answer, '您目前还没有检查单记录')
        else this.refuse(reply, answer)
      }),
      answer.fail,
    )
  }

  open(selectDetailData: ExamRecord) {
    const { router, current } = this.services
    router.go('check_detail', { selectDetailData, isOwn: current.mark('user', 'patient') })
  }
}

VumoModule()
  .group('vumo.helvaran.report.check.controller')
  .type('controller')
  .name('CheckController')
  .params(['CheckService', 'Router', 'Current', 'VumoMessageService', 'AuthenticationService'])
  .action(
    (service, router, current, message, authentication) =>
      new CheckController(service, { router, current, message, authentication }),
  )
  .build()
