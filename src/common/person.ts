import { attempt } from '@/screen_framework/exception'

/** A service that hands something of a person from screen to screen. */
export interface KeepsPerson {
  /** The account has logged off or changed: nobody else may see it. */
  forgetPerson(): void
}

export function forgetPerson(services: unknown[]) {
  for (const service of services) attempt(() => (service as Partial<KeepsPerson>).forgetPerson?.())
}
