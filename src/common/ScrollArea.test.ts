/*
 * Draws screens with made-up sizes and moves them through the `ScrollArea` fields of their scope.
 * Moves happen on the next tick, so each check waits for one first.
 */
import { expect, test } from 'vitest'
import { createApp, defineComponent, h, nextTick } from 'vue'
import { Scope } from '@/screen_framework/scope'
import SlotFrame from '@/screen_framework/SlotFrame.vue'
import { ScrollArea } from './ScrollArea'

class Screen extends Scope {
  page = new ScrollArea(this)
  rows = new ScrollArea(this, 'rows')
}

/** A drawn screen; happy-dom knows no sizes. */
function draw() {
  const scope = new Screen()
  const view = document.createElement('section')
  view.className = 'view'
  const template = defineComponent(() => () => [h('h1'), h('div', { 'data-scroll': 'rows' }, h('i'))])
  const app = createApp(SlotFrame, { part: { template, scope } })
  app.mount(view)
  const rows = view.querySelector<HTMLElement>('div')!
  const box = (top: number, height: number) => () => new DOMRect(0, top, 100, height)
  Object.defineProperty(rows, 'scrollHeight', { value: 900 })
  rows.getBoundingClientRect = box(100, 300)
  rows.querySelector('i')!.getBoundingClientRect = box(600, 40)
  return { scope, view, rows, end: () => app.unmount() }
}

test('a controller moves the areas of its own screen, and finds its way back', async () => {
  // Two screens with equal area names: a search through the whole document could move the wrong
  // one.
  const [other, mine] = [draw(), draw()]
  const { scope, view, rows } = mine
  scope.page.to({ top: 40 })
  scope.rows.toBottom()
  await nextTick()
  expect([view.scrollTop, rows.scrollTop, other.view.scrollTop, other.rows.scrollTop]).toEqual([
    40, 900, 0, 0,
  ])

  // Read before `toTop`, this keeps the 40 to which the page returns below.
  const { place } = scope.page
  scope.page.toTop()
  scope.rows.to({ top: 10 })
  await nextTick()
  // 500 px below the upper edge, in the middle of 300 px.
  scope.rows.toElement('i')
  await nextTick()
  // 500 is 600 - 100, the tops of element and area; 130 is (300 - 40) / 2, more than the least
  // distance of 64.
  expect([view.scrollTop, rows.scrollTop]).toEqual([0, 10 + 500 - 130])
  scope.page.to(place)
  await nextTick()
  expect(view.scrollTop).toBe(40)

  // The view still stands at 40, so 0 means that the area is no longer found after unmounting.
  mine.end()
  expect(scope.page.place.top).toBe(0)
})
