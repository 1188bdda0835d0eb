import { expect, it } from 'vitest'
import { startTestApp } from '@/app/testing'

it('logs in', async () => {
  const app = startTestApp()
  await app.pass(3000)
  const login = app.get('LoginService')
  login.doLogin({ user: '13800138000', pwd: 'demo123' }, () => login.afterLogin(), '0')
  await app.pass(3000)
  const memory = app.get('CacheServiceBus').getMemoryCache()
  console.log(
    app.router.name,
    memory.get('currentUserRecord'),
    memory.get('currentCustomPatient'),
    memory.get('currentCardInfo'),
    app.get('Overlays').toast,
  )
  expect(memory.get('isLogin')).toBe(true)
})
