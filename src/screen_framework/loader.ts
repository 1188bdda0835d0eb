import type { Component } from 'vue'
import { isRegistered } from './injector'
import { loadLate } from './late_code'
import type { ScreenLoader } from './router'

type Files<T = unknown> = Record<string, () => Promise<T>>
type Template = { default: Component }

const fileName = (path: string) => path.slice(path.lastIndexOf('/') + 1).replace(/\.\w+$/, '')

/**
 * Finds a controller by its file's name and a template by its path below `base`. Code arrives with the first use,
 * except for what is `ready` from the start.
 */
export function screenLoader(
  controllers: Files,
  templates: Files<Template>,
  base: string,
  ready: Record<string, Template> = {},
): ScreenLoader {
  const byName = new Map(Object.entries(controllers).map(([path, load]) => [fileName(path), load]))
  const loaded = new Map(Object.entries(ready).map(([path, file]) => [path, file.default]))

  return ({ templateUrl, controller }) => {
    const path = `${base}${templateUrl}.vue`
    const known = loaded.get(path)
    if (known && (!controller || isRegistered(controller))) return known
    const template = templates[path]
    const model = controller ? byName.get(controller) : undefined
    if (!template || (controller && !model && !isRegistered(controller))) return null
    return loadLate(() => Promise.all([template(), model?.()])).then(([file]) => {
      loaded.set(path, file.default)
      return file.default
    })
  }
}
