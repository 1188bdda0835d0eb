import { VumoModule } from './VumoModule'

/** Markup for a value; an empty one still takes its line. The `RichText` component shows it. */
const vumo_to_html = (value?: unknown) => (value ? String(value) : '&nbsp;')

declare module '@/screen_framework/injector' {
  interface Injectables {
    vumo_to_html: typeof vumo_to_html
  }
}

VumoModule()
  .group('vumo.framework.filter.common')
  .type('filter')
  .name('vumo_to_html')
  .action(() => vumo_to_html)
  .build()
