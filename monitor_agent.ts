/*
 * Builds the monitoring script with a Vite build of its own and delivers it in two ways: as an
 * asset of the bundle, or from a middleware of the development server. Both use the mode that
 * `configResolved` has noted before. The development server keeps one build and drops it when a
 * source of the monitor changes.
 */
import { fileURLToPath } from 'node:url'
import { build, type Plugin, type Rolldown } from 'vite'

const folder = (path: string) => fileURLToPath(new URL(path, import.meta.url))

async function buildScript(mode: string) {
  const result = await build({
    mode,
    configFile: false,
    logLevel: 'warn',
    envPrefix: 'HV_',
    resolve: { alias: { '@': folder('src') } },
    build: {
      write: false,
      copyPublicDir: false,
      target: ['chrome80', 'safari13.1'],
      lib: { entry: folder('src/monitor/index.ts'), name: 'VumoMonitor', formats: ['iife'] },
    },
  })
  // A library build returns one result per format; with `iife` alone the first holds the script.
  return (result as Rolldown.RolldownOutput[])[0].output[0].code
}

/** The monitoring agent: one classic script of its own, which any page can load. */
export function monitorAgent(): Plugin {
  const fileName = 'monitor/monitor.js'
  let mode = 'production'
  return {
    name: 'monitor-agent',
    configResolved: (config) => void (mode = config.mode),
    async generateBundle() {
      this.emitFile({ type: 'asset', fileName, source: await buildScript(mode) })
    },
    configureServer({ middlewares, watcher }) {
      let script: Promise<string> | undefined
      watcher.on('all', (_event, path) => {
        if (path.startsWith(folder('src/monitor'))) script = undefined
      })
      middlewares.use(`/${fileName}`, async (_request, response, next) => {
        try {
          // The promise is kept, not the text, so requests that come during a build share it.
          const code = await (script ??= buildScript(mode))
          response.setHeader('Content-Type', 'text/javascript; charset=utf-8')
          response.end(code)
        } catch (error) {
          // A kept rejection would fail later requests too, even after the cause is gone.
          script = undefined
          next(error)
        }
      })
    },
  }
}
