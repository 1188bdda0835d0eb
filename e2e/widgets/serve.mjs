import { rm } from 'node:fs/promises'
import { build, preview } from 'vite'

/** Builds the page that shows the widgets alone and serves it; returns its address and what ends the server. */
export async function serveWidgets() {
  const outDir = `test-results/widgets-${process.pid}`
  const page = 'e2e/widgets/index.html'
  await build({
    logLevel: 'error',
    build: { outDir, emptyOutDir: true, rolldownOptions: { input: page } },
  })
  const server = await preview({ build: { outDir }, preview: { port: 0, strictPort: false } })
  const close = async () => {
    await server.close()
    await rm(outDir, { recursive: true })
  }
  return { url: server.resolvedUrls.local[0] + page, close }
}
