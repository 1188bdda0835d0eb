import { afterAll, vi } from 'vitest'
import { endings } from './testing_end'

// The next test file runs in the same page, with the same code.
afterAll(async () => {
  for (const end of endings) await end()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})
