import { takeStrangers } from '@demo/core/belonging'
import { reset } from '@demo/core/operations'
import { afterAll, afterEach, expect, vi } from 'vitest'
import { endings } from './testing_end'

// Nobody's card, order or booking travels with another person or hospital.
afterEach(() => expect(takeStrangers()).toEqual([]))

// The next test file runs in the same page, with the same code.
afterAll(async () => {
  for (const end of endings) await end()
  vi.unstubAllGlobals()
  vi.useRealTimers()
  // Last: the demo hospital counts its days from the clock.
  reset()
})
