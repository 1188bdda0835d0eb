import { expect, it } from 'vitest'
import { startTestApp } from './testing'

it('starts the app at an address, and anew', async () => {
  const first = startTestApp({ path: '?a=1#/center->MAIN_TAB', stored: { hospitalInfo: { id: '7' } } })
  expect(location.search).toBe('?a=1')
  expect(first.router.name).toBe('center->MAIN_TAB')
  expect(first.get('CacheServiceBus').getStorageCache().get('hospitalInfo')).toEqual({ id: '7' })
  first.get('LoginService').autoLoginFlag = 1

  const second = startTestApp()
  expect(location.href).toBe('http://localhost:3000/')
  expect(second.router.name).toBe('home->MAIN_TAB')
  expect(second.get('LoginService').autoLoginFlag).toBeUndefined()
})
