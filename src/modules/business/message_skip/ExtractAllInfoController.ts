import type { UrlInfoParams } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ExtractAllInfoService } from './ExtractAllInfoService'
import { ExtractionForm, FORM_SERVICES, type FormServices } from './ExtractionForm'
import type { AccountReply } from './MessageSkipService'

/** Asks for the extraction code of a message, and for the patient that the account has none of yet. */
export class ExtractAllInfoController extends ExtractionForm {
  constructor(
    private readonly codes: ExtractAllInfoService,
    ...services: FormServices
  ) {
    super('extract_all_info', ...services)
  }

  /** The link's account gets the name and the number that are typed here. */
  protected submit(launch: UrlInfoParams) {
    this.login.whenAgreed({ USER_ID: launch.userId }, () => super.submit(launch))
  }

  protected send(launch: UrlInfoParams) {
    const follow = (reply?: AccountReply | null) => {
      if (reply?.success) this.login.MDT_AND_RPP = reply.MDT_AND_RPP
      this.follow(launch, reply)
    }
    this.codes.checkActivationCodeAndRegistPatient(true, launch, follow)
  }
}

VumoModule()
  .group('vumo.helvaran.messageSkip.extractAllInfoController')
  .type('controller')
  .name('ExtractAllInfoController')
  .params(['ExtractAllInfoService', ...FORM_SERVICES])
  .action((...services) => new ExtractAllInfoController(...services))
  .build()
