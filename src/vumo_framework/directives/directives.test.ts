import { createApp, h, nextTick, resolveDirective, withDirectives, type VNode } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import VumoCompileDirective from './VumoCompileDirective.vue'
import { vumoI18nDirective } from './vumoI18nDirective'
import { vumoOperationMonitorDirective } from './vumoOperationMonitorDirective'

let app: ReturnType<typeof startTestApp>
let root: HTMLElement
beforeEach(() => {
  app = startTestApp()
  root = document.body.appendChild(document.createElement('div'))
})
afterEach(() => root.remove())

const show = (render: () => VNode) =>
  createApp({ render })
    .directive('i18n', vumoI18nDirective)
    .directive('monitor', vumoOperationMonitorDirective)
    .mount(root)

it('shows a text of the screen or a shared one in the present language', async () => {
  const translations = app.get('VumoI18nService')
  Object.assign(translations, {
    texts: { uyg: { 'home->MAIN_TAB.title': 'U {{name}}', 'commonText.ensureMsg': 'OK' } },
  })
  const line = (code: string) =>
    withDirectives(h('p'), [
      [resolveDirective('i18n')!, { code, default: '默认{{name}}', params: { name: 'A' } }],
    ])
  show(() => h('div', ['title', 'all:commonText.ensureMsg', 'none'].map(line)))
  expect(root.textContent).toBe('默认A默认A默认A')
  await translations.use('uyg', app.get('AppScope'))
  await nextTick()
  expect(root.textContent).toBe('U AOK默认A')
  expect(root.querySelectorAll('.uygLookAndFeel')).toHaveLength(3)
})

it('records a tap on the screen it was made on, before the element acts', () => {
  const record = vi.spyOn(app.get('OperationMonitor'), 'record')
  const go = () => app.router.go('login')
  show(() =>
    withDirectives(h('button', { onClick: go }), [
      [resolveDirective('monitor')!, 'loginBtn', '', { immediate: true }],
    ]),
  )
  root.querySelector('button')!.click()
  expect(record).toHaveBeenCalledExactlyOnceWith('loginBtn', 'home->MAIN_TAB', true)
  expect(app.router.name).toBe('login')
})

it('shows its markup after the delay', async () => {
  show(() => h(VumoCompileDirective, { bind: '暂停服务', showLoading: true, delay: 500 }))
  await app.pass(400)
  expect(root.textContent).toBe('')
  expect(root.querySelector('.van-loading')).toBeTruthy()
  await app.pass(200)
  expect(root.textContent).toBe('暂停服务')
})
