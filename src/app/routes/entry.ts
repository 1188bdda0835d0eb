import { MAIN_VIEW, type RouteEntry, type ViewRecord } from '@/screen_framework/states'

interface Template {
  /** Absent for a page that needs no model. */
  controller?: string
  /** The template's path below the feature's folder, when it is not named after the state. */
  file?: string
}

interface Screen extends Template, Partial<Pick<RouteEntry, 'url' | 'cache' | 'params' | 'acts'>> {
  /** Parts of the own screen, filled until a child state fills them. */
  inner?: Record<string, Template>
}

interface Place {
  /** The feature's folder. */
  feature: string
  /** Where its templates lie below that. */
  templates?: string
  /** The part of the parent's screen that these child states fill. */
  view?: string
  /** What entering any of its screens does by itself. */
  acts?: RouteEntry['acts']
}

/** States of one feature: a controller's name says all of a plain screen, exceptions are written out. */
export function routes<N extends string>(
  place: string | Place,
  screens: Record<N, string | Screen>,
): Record<N, RouteEntry> {
  const where: Place = typeof place === 'string' ? { feature: place } : place
  return Object.fromEntries(
    Object.entries<string | Screen>(screens).map(([state, screen]) => [
      state,
      entry(where, state, typeof screen === 'string' ? { controller: screen } : screen),
    ]),
  ) as Record<N, RouteEntry>
}

function entry(
  { feature, templates = 'views', view = MAIN_VIEW, acts }: Place,
  state: string,
  screen: Screen,
): RouteEntry {
  const name = state.slice(state.lastIndexOf('.') + 1)
  const record = ({ controller, file = `${templates}/${name}` }: Template): ViewRecord => ({
    templateUrl: `modules/business/${feature}/${file}`,
    controller,
  })
  const inner = Object.entries(screen.inner ?? {}).map(([part, own]) => [`${part}@${state}`, record(own)])
  return {
    url: screen.url ?? `/${name}`,
    cache: screen.cache,
    params: screen.params,
    acts: screen.acts ?? acts,
    views: { [view]: record(screen), ...Object.fromEntries(inner) },
  }
}
