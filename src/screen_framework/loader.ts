import type { Component } from 'vue'
import { isRegistered } from './injector'
import { loadLate } from './late_code'
import type { ScreenLoader } from './router'
import type { ViewRecord } from './states'

type Files<T = unknown> = Record<string, () => Promise<T>>
export type Template = { default: Component }

/** What imports each controller and template, by its path. */
export interface ScreenFiles {
  controllers: Files
  templates: Files<Template>
}

const fileName = (path: string) => path.slice(path.lastIndexOf('/') + 1).replace(/\.\w+$/, '')

/**
 * Finds a controller by its file's name and a template by its path below `base`. Code arrives with the first use, the
 * list of it included, except for what is `ready` from the start.
 */
export function screenLoader(
  loadFiles: () => Promise<ScreenFiles>,
  base: string,
  ready: Record<string, Template> = {},
): ScreenLoader {
  const loaded = new Map(Object.entries(ready).map(([path, file]) => [path, file.default]))

  async function load(path: string, controller?: string) {
    const { controllers, templates } = await loadFiles()
    const template = templates[path]
    const model = Object.keys(controllers).find((file) => fileName(file) === controller)
    if (!template || (controller && !model && !isRegistered(controller)))
      throw new Error(`No screen: ${path}`)
    const [file] = await Promise.all([template(), model && controllers[model]()])
    loaded.set(path, file.default)
    return file.default
  }

  return ({ templateUrl, controller }: ViewRecord) => {
    const path = `${base}${templateUrl}.vue`
    const known = loaded.get(path)
    if (known && (!controller || isRegistered(controller))) return known
    return loadLate(() => load(path, controller))
  }
}
