/*
 * Puts the questions of the symptom guide to the server: body parts, how a symptom began,
 * accompanying symptoms, possible diseases and the text on one disease. Each load method builds
 * its parameters, with an `op` that selects the question, and sends them through `ask`. There the
 * server's own status is turned into the reply form that the lists of the screens expect. The
 * answers given so far are resent with each further step, so the service itself holds no state of
 * the conversation.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { DiseaseText } from '../multiplequery/DiseaseInfoQueryService'
import type { Figure } from './BODY_POSITION'

export interface Symptom {
  id: string
  name: string
}
export interface TriageBodyPart {
  bodyName: string
  symptoms?: Symptom[]
}
/** One that comes with the main symptom. */
interface Accompanying {
  /**
   * Becomes the `id` of a `Symptom` in `loadAccompanying`, so the screens handle both kinds alike.
   */
  symptomCode: string
  name: string
}

/** What was answered so far. */
export interface Complaint {
  figure: Figure
  main: Symptom
  origin: Symptom
  accompanying: Symptom[]
}

/** A department that treats a disease, and the group that it belongs to. */
interface TreatingDept {
  juniorId: string
  juniorName: string
  seniorId?: string | null
}
export interface TriageDisease {
  diseaseName: string
  diseaseCode: string
  /** Percent, with a fraction. */
  correlation?: string
  senior?: TreatingDept[]
}

const ROLES: Record<Figure, string> = { man: 'm', woman: 'w', child: 'c' }
/**
 * A missing figure counts as a man.
 */
const roleOf = (figure?: Figure) => ROLES[figure ?? 'man']

/** The server that knows symptoms and diseases: it says "SUCCESS" instead of `success`. */
export class DiseaseGuideService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  loadAllPartData(figure: Figure | undefined, onReply: OnReply<TriageBodyPart[]>, onError: () => void) {
    this.ask({ op: 'bodyAndMain', role: roleOf(figure) }, onReply, onError)
  }

  /** How a symptom can have begun. */
  loadOnSetData(complaint: Partial<Complaint>, onReply: OnReply<Symptom[]>, onError: () => void) {
    this.ask({ op: 'origin', ...answersOf(complaint) }, onReply, onError)
  }

  loadAccompanying(complaint: Partial<Complaint>, onReply: OnReply<Symptom[]>, onError: () => void) {
    // Rows are renamed to the shape of `Symptom`; the rest of the reply passes unchanged. A reply
    // without data, such as a refusal, keeps `data` undefined.
    const take: OnReply<Accompanying[]> = ({ data, ...reply }) =>
      onReply({ ...reply, data: data?.map(({ symptomCode, name }) => ({ id: symptomCode, name })) })
    this.ask({ op: 'secondary', ...answersOf(complaint) }, take, onError)
  }

  /** What it may be, the likeliest first. */
  loadResultData(complaint: Partial<Complaint>, onReply: OnReply<TriageDisease[]>, onError: () => void) {
    // Ids 'a' and 'b' are sent as 'a|b'; with nothing chosen the value is an empty string.
    const secondaryId = (complaint.accompanying ?? []).map(({ id }) => id).join('|')
    this.ask({ op: 'disease', ...answersOf(complaint), secondaryId }, onReply, onError)
  }

  loadDiseaseInfo(
    { diseaseCode: diseaseId, diseaseName }: Partial<TriageDisease>,
    figure: Figure | undefined,
    onReply: OnReply<DiseaseText[]>,
    onError: () => void,
  ) {
    this.ask(
      { op: 'info', diseaseId, diseaseName, role: roleOf(figure), requestSource: '0' },
      onReply,
      onError,
    )
  }

  ask<T>(params: Record<string, string | undefined>, onReply: OnReply<T>, onError?: () => void) {
    this.http.connect<T, { status?: string }>({
      url: 'triage/action/DiseaseGuideActionC.jspx',
      params,
      showLoading: false,
      cache: { by: 'TIME', value: 600 },
      // Keeps replies other than "SUCCESS" out of the cache, so that a refusal is not repeated
      // from there when the user tries again.
      onBeforeCache: ({ status }) => status === 'SUCCESS',
      // Refusals arrive here as well and are passed on with `success` false. The fallback text
      // fills in for an empty message whatever the status, so `message` is not a sign of failure.
      onSuccess: ({ status, message, data }) =>
        onReply({
          success: status === 'SUCCESS',
          message: message || textsOf('triage')('queryFail', '查询失败！'),
          data,
        }),
      onError,
    })
  }
}

/**
 * While the user is still being asked how the symptom began there is no `origin`, and both of its
 * parameters are left out. With one, the later questions carry its id and name next to those of
 * the main symptom.
 */
const answersOf = ({ figure, main, origin }: Partial<Complaint>) => ({
  role: roleOf(figure),
  mainId: main?.id,
  mainName: main?.name,
  ...(origin && { originId: origin.id, originName: origin.name }),
})

declare module '@/screen_framework/injector' {
  interface Injectables {
    DiseaseGuideService: DiseaseGuideService
  }
}

VumoModule()
  .group('vumo.helvaran.triage.guide.service')
  .type('service')
  .name('DiseaseGuideService')
  .params(['HttpServiceBus'])
  .action((http) => new DiseaseGuideService(http))
  .build()
