import type { UrlInfoParams } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ExtractCodeInfoService } from './ExtractCodeInfoService'
import { ExtractionForm, FORM_SERVICES, type FormServices } from './ExtractionForm'

/** Asks for the extraction code of a message. */
export class ExtractCodeInfoController extends ExtractionForm {
  constructor(
    private readonly codes: ExtractCodeInfoService,
    ...services: FormServices
  ) {
    super('extract_code_info', ...services)
  }

  protected send(launch: UrlInfoParams) {
    this.codes.checkActivationCodeAndActivate(true, launch, (reply) => this.follow(launch, reply))
  }
}

VumoModule()
  .group('vumo.helvaran.messageSkip.extractCodeInfocontroller')
  .type('controller')
  .name('ExtractCodeInfoController')
  .params(['ExtractCodeInfoService', ...FORM_SERVICES])
  .action((...services) => new ExtractCodeInfoController(...services))
  .build()
