import legacy from '@vitejs/plugin-legacy'
import vue from '@vitejs/plugin-vue'
import { fileURLToPath } from 'node:url'
import Icons from 'unplugin-icons/vite'
import { defineConfig } from 'vitest/config'
import { demoHospital } from './demo/plugin.ts'
import { demoSettings } from './demo_settings.ts'
import { monitorAgent } from './monitor_agent.ts'
import { screenTitles } from './screen_titles.ts'
import { vantIcons, vantStyles } from './vant_styles.ts'

// The hospitals are in China, and so are the demo's.
process.env.TZ = 'Asia/Shanghai'

const port = Number(process.env.PORT ?? 5173)
const folder = (path: string) => fileURLToPath(new URL(path, import.meta.url))

const HOME_PARTS = [
  'CenterUtilService',
  'ChangeLanguageService',
  'HomeNewsService',
  'HomeService',
  'HospitalSelectorService',
  'LoginService',
  'MultipleQueryCityService',
  'PatientCardRechargeService',
  'PatientsGroupMessageService',
  'PopUpNotices',
  'Popups',
  'PrecisionMarketingService',
  'VumoSlideboxImageDirective',
  'screens',
]

export default defineConfig({
  base: './',
  envPrefix: 'HV_',
  plugins: [
    vue(),
    vantStyles(),
    vantIcons(),
    Icons({ compiler: 'vue3' }),
    // The phone shell opens the pages from its own files, where browsers refuse module scripts.
    legacy({
      targets: ['chrome >= 80', 'safari >= 13.1', 'ios >= 13.4'],
      renderModernChunks: false,
      polyfills: false,
    }),
    {
      name: 'plain-scripts',
      enforce: 'post',
      // Browsers compile a function in parentheses while its script arrives, any other one when it is called.
      generateBundle(_, files) {
        const parts = /^(System\.register\(\[.*?\],)(.*?execute:)(.*)\}\}\);/s
        for (const file of Object.values(files))
          if (file.type === 'chunk') {
            file.code = file.code.replace(parts, '$1($2($3)}}));')
            // Newer browsers compile all of the start script while it arrives.
            if (file.isEntry) file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
          }
      },
      transformIndexHtml: (html, { bundle = {} }) => {
        // The app's scripts start to load with the page, not with the script that asks for them.
        const [, app] = /data-src="([^"]*)"/.exec(html) ?? []
        const start = Object.values(bundle).find(
          (file) => file.type === 'chunk' && app?.endsWith(file.fileName),
        )
        const imports = start?.type === 'chunk' ? start.imports.map((name) => `./${name}`) : []
        const early = [app, ...imports]
          .filter(Boolean)
          .map((href) => `<link rel="preload" as="script" href="${href}" />`)
        return html.replace(/ crossorigin/g, '').replace('</head>', `${early.join('')}</head>`)
      },
    },
    screenTitles(),
    monitorAgent(),
    demoHospital(),
    demoSettings(),
  ],
  // Every component is written with `setup`.
  define: { __VUE_OPTIONS_API__: false },
  resolve: { alias: { '@': folder('src'), '@demo': folder('demo') } },
  // `npm run bench` watches what the start loads.
  build: {
    chunkSizeWarningLimit: 1000,
    rolldownOptions: {
      checks: { bundlerTimings: false, eval: false },
      output: {
        codeSplitting: {
          groups: [
            { name: 'start', tags: ['$initial'], priority: 1 },
            // What the home tab loads once it is drawn comes in one file, with all that belongs to it.
            { name: 'home', test: new RegExp(`/(${HOME_PARTS.join('|')})\\.(ts|vue)$`) },
          ],
        },
      },
    },
  },
  server: { port, strictPort: true, host: '127.0.0.1' },
  preview: { port, strictPort: true, host: '127.0.0.1' },
  test: {
    environment: 'happy-dom',
    env: { DEMO_SHAPE: process.env.DEMO_SHAPE ?? 'each' },
    include: ['{src,demo}/**/*.test.ts'],
    // The whole app is loaded once by each worker, not once for every file.
    isolate: false,
    maxWorkers: '50%',
    setupFiles: './src/app/testing_setup.ts',
    // Time stands still in the tests: only a busy machine needs long.
    testTimeout: 60_000,
    hookTimeout: 60_000,
  },
})
