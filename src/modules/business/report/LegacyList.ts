import { Current } from '@/common/Current'
import { Question } from '@/common/owner'
import { type PageAnswer, PagedRows } from '@/common/PagedRows'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { StateName } from '@/screen_framework/states'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { AuthenticationService } from '../center/AuthenticationService'
import type { LegacyReply } from './CheckService'
import { isWithin, type Span } from './legacy_reports'

export interface LegacyServices {
  router: Router
  current: Current
  message: VumoMessageService
  authentication: AuthenticationService
}

const UNPROVED = ['HANGLEING', 'FAILURE', 'UNAUTHENTICATED']

/** The two lists of reports that the current hospital keeps by itself. */
export abstract class LegacyList<T> extends Scope {
  readonly reports: PagedRows<T>
  /** What is searched for. */
  protected readonly question = new Question<{ words: string }>()
  filter: Span = '0'
  /** Above the list. */
  notice = ''
  emptyText = ''

  constructor(protected readonly services: LegacyServices) {
    super()
    this.reports = new PagedRows('person', (page, answer) => this.load(page, answer), {
      question: this.question,
      onClear: () => (this.notice = this.emptyText = ''),
    })
  }

  protected abstract load(page: number, answer: PageAnswer<T>): void
  protected abstract dateOf(report: T): string | undefined

  get current() {
    return this.services.current
  }
  get shown() {
    return this.reports.rows.filter((report) => isWithin(this.filter, this.dateOf(report)))
  }

  /** Of the person and the hospital that were asked about. */
  protected answers(take: (reply: LegacyReply<T>) => void) {
    return this.current.whileSame(take, 'user', 'hospital', 'patient')
  }

  protected take(page: number, { data, message = '' }: LegacyReply<T>, answer: PageAnswer<T>, none: string) {
    const total = Number(data?.total)
    const rows = total ? (data?.rows ?? []) : []
    const held = page === 1 ? 0 : this.reports.rows.length
    this.emptyText = none
    if (total) this.notice = message
    answer.rows(rows, !rows.length || held + rows.length >= total)
  }

  /** Why there are none, and what can be done about it; the answer tells the kind. */
  protected refuse({ message = '', alertType }: LegacyReply<T>, answer: PageAnswer<T>) {
    const [, kind = '', text = ''] = /^([^|]*)\|(.+)$/s.exec(message) ?? []
    const plain = alertType === 'ALERT' && message ? message : '当前网络不太给力'
    if (text && (!kind || kind === '0' || kind === 'WARN')) answer.refuse(text)
    else if (text && UNPROVED.includes(kind)) {
      answer.refuse(text)
      this.offer(text, () => this.prove())
    } else if (text && kind === 'CARD') {
      answer.refuse(text)
      this.offer(text, () => this.chooseCard())
    } else answer.refuse(plain)
    return text ? kind : null
  }

  private offer(content: string, go: () => void) {
    if (!this.$isShown) return
    const title = textsOf('commonText')('msgTitle', '消息')
    this.services.message.confirm({ title, content, onSelect: (isOk) => isOk && go() })
  }
  private prove() {
    const { authentication, current } = this.services
    authentication.openFor(this, current.patient, { onDone: () => this.reports.load() })
  }
  private chooseCard() {
    const { router } = this.services
    const state = router.name as StateName
    router.go('patient_card_select', {
      onChosen: () => {
        this.reports.load()
        router.returnTo(state)
      },
    })
  }
}
