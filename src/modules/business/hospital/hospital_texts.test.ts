/*
 * Checks the texts a hospital supplies: telephone numbers in markup become links, a website is
 * offered only under certain conditions, and a missing advert gives its reason. The first group
 * calls `withPhoneLinks` directly; the others open the detail screen in a test app and read its
 * `about` record and the router.
 */
import { describe, expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { HospitalDetailController } from './HospitalDetailController'
import { withPhoneLinks } from './phone_links'

describe('telephone numbers in a text', () => {
  // `address` is what is dialled. It differs from the visible number when that has a dash or
  // spaces, which the link drops.
  const link = (number: string, address = number) => `<a href="tel:${address}">${number}</a>`
  // Long dashes become plain ones, a repeated number is linked only once, and 13 digits without a
  // dash are too long for a telephone number. Attributes and existing links stay untouched.
  it.each([
    ['咨询0571-88012345转内科', `咨询${link('0571-88012345', '057188012345')}转内科`],
    ['咨询0571—88012345', `咨询${link('0571-88012345', '057188012345')}`],
    ['咨询0571 － 88012345', `咨询${link('0571 - 88012345', '057188012345')}`],
    ['13800138000，再说一遍：13800138000', `${link('13800138000')}，再说一遍：13800138000`],
    [
      '<p>88012345</p><p>13800138000 或 88012346</p>',
      `<p>${link('88012345')}</p><p>${link('13800138000')} 或 ${link('88012346')}</p>`,
    ],
    ['编号0123456789012', '编号0123456789012'],
    ['24 小时，120 急救', '24 小时，120 急救'],
    // Only what is read as text.
    ['<img src="https://a.test/—13800138000.png">', '<img src="https://a.test/—13800138000.png">'],
    [link('88012345', '1'), link('88012345', '1')],
    [undefined, ''],
  ])('%s', (html, expected) => expect(withPhoneLinks(html)).toBe(expected))
})

describe("a hospital's website", () => {
  async function open(id: string, address: string) {
    const app = startTestApp({ stored: { hospitalInfo: { id } } })
    const screen = await app.go<HospitalDetailController>('hospital_detail', { clickedAdvId: '21011' })
    expect(screen.about.data?.ADV_HOSPITAL_INTRO).toContain('tel:')
    // Overwritten after loading, so the address must be judged when it is used.
    screen.about.data!.ADV_LOCAL = address
    return { app, screen }
  }
  it.each([
    ['2101', 'https://hospital.test/', true],
    ['1001', 'https://hospital.test/', false],
    ['2101', 'http://hospital.test/?to=https://a.test', false],
    ['2101', 'javascript:"https://a.test"', false],
    ['2101', import.meta.env.HV_PRODUCT_PAGE!, false],
    ['2101', '', false],
  ])('of %s at %s: %s', async (id, address, isOffered) => {
    const { app, screen } = await open(id, address)
    screen.goBrowser()
    // Offering and opening must agree, so a refused address does not open even when `goBrowser` is
    // called directly.
    expect([!!screen.ADV_LOCAL, app.router.name === 'hospital_web']).toEqual([isOffered, isOffered])
  })

  it('opens in a window of the phone shell', async () => {
    const { app, screen } = await open('2101', 'https://hospital.test/')
    const inAppBrowser = { open: vi.fn() }
    vi.stubGlobal('device', { platform: 'Android' })
    vi.stubGlobal('inAppBrowser', inAppBrowser)
    screen.goBrowser()
    // Taken back before the checks, so that a failing one leaves no stubs to later cases.
    vi.unstubAllGlobals()
    expect(inAppBrowser.open).toHaveBeenCalledWith('https://hospital.test/')
    expect(app.router.name).toBe('hospital_detail')
  })
})

it('says why an advert has no text, and asks again', async () => {
  const app = startTestApp({ stored: { hospitalInfo: { id: '2101' } } })
  const { about } = await app.go<HospitalDetailController>('hospital_detail', { clickedAdvId: 'gone' })
  expect([about.data, about.status]).toMatchObject([null, { state: 'refused', text: '该活动已结束' }])
  // Leaving first makes the next call open the screen anew, this time without an advert id: that
  // is `empty`, not `refused`.
  await app.go('home->MAIN_TAB')
  const empty = await app.go<HospitalDetailController>('hospital_detail')
  expect(empty.about.status.state).toBe('empty')
})
