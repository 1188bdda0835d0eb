/*
 * Builds the monitoring agent into one script in two ways. The exported config writes it to disk;
 * the plugin builds from the same settings in memory and serves the result at the same file name.
 * The plugin builds on the first request and keeps the result until a source of the agent changes.
 */
import { fileURLToPath } from 'node:url'
import { build, type InlineConfig, type Plugin, type Rolldown } from 'vite'

const folder = (path: string) => fileURLToPath(new URL(path, import.meta.url))

/** The monitoring agent: one classic script that any page can load. */
const config: InlineConfig = {
  envPrefix: 'HV_',
  resolve: { alias: { '@': folder('src') } },
  build: {
    outDir: 'dist/monitor',
    emptyOutDir: false,
    copyPublicDir: false,
    target: ['chrome80', 'safari13.1'],
    lib: {
      entry: folder('src/monitor/index.ts'),
      name: 'VumoMonitor',
      formats: ['iife'],
      fileName: () => 'monitor.js',
    },
  },
}

export default config

async function buildScript(mode: string) {
  const options = { ...config.build, write: false }
  const result = await build({ ...config, mode, build: options, configFile: false, logLevel: 'warn' })
  // A library build gives one result per format; there is one format, and its first output is the
  // script.
  return (result as Rolldown.RolldownOutput[])[0].output[0].code
}

/** Gives the development server's pages the same script, where a built app has it. */
export const monitorAgent = (): Plugin => ({
  name: 'monitor-agent',
  configureServer({ middlewares, watcher, config: { mode } }) {
    let script: Promise<string> | undefined
    watcher.on('all', (_event, path) => {
      if (path.startsWith(folder('src/monitor'))) script = undefined
    })
    middlewares.use('/monitor/monitor.js', async (_request, response, next) => {
      try {
        // The promise is kept, not the code, so requests that arrive during a build share it.
        const code = await (script ??= buildScript(mode))
        response.setHeader('Content-Type', 'text/javascript; charset=utf-8')
        response.end(code)
      } catch (error) {
        // A kept rejection would fail every later request; clearing it lets the next one build
        // again.
        script = undefined
        next(error)
      }
    })
  },
})
