import { fileURLToPath } from 'node:url'
import {
  defaultAllowedOrigins,
  runnerImport,
  type Plugin,
  type PreviewServer,
  type ViteDevServer,
} from 'vite'

/** `/?shell=Android` or `/?shell=iOS` opens the app as it runs on a phone, `/?shell=WeChat` as in the messaging app. */
const startShell = `import { fakeShell } from '/demo/shell.ts'
const query = new URLSearchParams(location.search)
const platform = query.get('shell')
const without = query.get('without')?.split(',') ?? []
if (platform) fakeShell({ platform, without })
if (['Android', 'iOS'].includes(platform) && !without.includes('NeteaseIMPlugin'))
  window.NeteaseIMPlugin = {
    imMethod: (...request) => import('/demo/messaging/plugin.ts').then(({ imMethod }) => imMethod(...request)),
  }`

/** The messaging service's kit, and who plays it. */
const KIT = '@yxim/nim-web-sdk/dist/SDK/NIM_Web_NIM'
const DEMO_KIT = fileURLToPath(new URL('messaging/kit.ts', import.meta.url))

async function open({ config, middlewares }: ViteDevServer | PreviewServer) {
  const { module, dependencies } = await runnerImport<typeof import('./serve')>('./demo/serve.ts')
  // A change of the hospital starts the server anew.
  config.configFileDependencies.push(...dependencies)
  middlewares.use(module.serve)
}

/** Puts the demo hospital behind the development and the preview server; the build knows nothing of it. */
export const demoHospital = (): Plugin => ({
  name: 'demo-hospital',
  config: (_, { command }) => ({
    // Builds have the kit itself, unless they are made for the browser tests.
    resolve: {
      alias: command === 'serve' || process.env.DEMO_MESSAGING ? [{ find: KIT, replacement: DEMO_KIT }] : [],
    },
    // The pages may also come from the phone's own files, whose origin is "null".
    server: { cors: { origin: [defaultAllowedOrigins, 'null'], credentials: true } },
  }),
  configureServer: open,
  configurePreviewServer: open,
  transformIndexHtml: (_, { server }) =>
    server && [
      { tag: 'script', attrs: { type: 'module' }, children: startShell, injectTo: 'head-prepend' },
      { tag: 'script', attrs: { type: 'module', src: '/demo/screen_names.ts' }, injectTo: 'body' },
    ],
})
