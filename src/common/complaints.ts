import { provide, watch, type InjectionKey } from 'vue'
import { injector } from '@/screen_framework/injector'
import { textsOf } from './text'

/** A row of a form that can say what is wrong with its value. */
interface Complainant {
  readonly label: string
  complain(text: string): void
  /** What was complained about is being looked at once more. */
  forget(): void
}

interface FormComplaints {
  readonly rows: Set<Complainant>
  /**
   * What is complained about at once, or what the server refuses later, goes to the row that it speaks of, else to
   * `elsewhere`.
   */
  during(ask: () => void, elsewhere: (text: string) => void): void
}

export const complaintsKey: InjectionKey<FormComplaints> = Symbol('complaints')

/** Other screens are kept behind the one on show, perhaps with the same form. */
export const isInReach = (element: HTMLElement | null | undefined) =>
  !!element?.offsetParent && !element.closest('[inert]')

/** The row that a complaint speaks of: the one with the longest of the names in it. */
export function rowNamedIn(text: string, rows: Iterable<Complainant>): Complainant | undefined {
  const all = [...rows].sort((a, b) => b.label.length - a.label.length)
  return (
    all.find(({ label }) => label && text.includes(label)) ??
    // "手机号" means "新手机号" where there is no other.
    all.find(({ label }) => label.length > 3 && text.includes(label.slice(1)))
  )
}

/** For a form around its rows. */
export function useComplaints(form: () => HTMLElement | undefined): FormComplaints {
  const overlays = injector.get('Overlays')
  const rows = new Set<Complainant>()
  let isAsking = false
  let elsewhere: ((text: string) => void) | null = null

  watch(
    () => overlays.toast,
    (toast) => {
      if (!toast || toast.field || !elsewhere || !isInReach(form())) return
      if (!isAsking && !toast.isRefusal && !toast.isLost) return
      const row = !toast.isLost && rowNamedIn(toast.content, rows)
      if (row) row.complain(toast.content)
      else elsewhere(toast.isLost ? textsOf('commonText')('noAnswer', '没有收到结果，请重试') : toast.content)
      elsewhere = null
    },
    { flush: 'sync' },
  )

  const complaints: FormComplaints = {
    rows,
    during(ask, otherwise) {
      for (const row of rows) row.forget()
      elsewhere = otherwise
      isAsking = true
      try {
        ask()
      } finally {
        isAsking = false
      }
    },
  }
  provide(complaintsKey, complaints)
  return complaints
}
