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
if (platform) fakeShell({ platform, without: query.get('without')?.split(',') })`

async function open({ config, middlewares }: ViteDevServer | PreviewServer) {
  const { module, dependencies } = await runnerImport<typeof import('./serve')>('./demo/serve.ts')
  // A change of the hospital starts the server anew.
  config.configFileDependencies.push(...dependencies)
  middlewares.use(module.serve)
}

/** Puts the demo hospital behind the development and the preview server; the build knows nothing of it. */
export const demoHospital = (): Plugin => ({
  name: 'demo-hospital',
  // The pages may also come from the phone's own files, whose origin is "null".
  config: () => ({ server: { cors: { origin: [defaultAllowedOrigins, 'null'], credentials: true } } }),
  configureServer: open,
  configurePreviewServer: open,
  transformIndexHtml: (_, { server }) =>
    server && [
      { tag: 'script', attrs: { type: 'module' }, children: startShell, injectTo: 'head-prepend' },
      { tag: 'script', attrs: { type: 'module', src: '/demo/screen_names.ts' }, injectTo: 'body' },
    ],
})
