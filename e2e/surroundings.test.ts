/*
 * Walks through the nearby clinics in one long journey: from the home tab to the list, the large
 * map, a clinic and back by the browser's history. Each step starts on the screen the last one
 * left, so the order can't be changed. Page errors are gathered from the start and must still be
 * none at the end.
 */
import { expect, test } from './test'

// The list and the map start from this position; without the permission the browser would not hand
// it out.
test.use({ geolocation: { latitude: 39.9196, longitude: 116.44 }, permissions: ['geolocation'] })

test('a patient finds the way to a clinic nearby, looks into it and is back at the own hospital', async ({
  page,
}) => {
  const screen = (state: string) => page.locator(`[data-state="${state}"]`)
  const tabs = page.locator('#tabbar')
  const errors: string[] = []
  page.on('pageerror', ({ message }) => errors.push(message))
  await page.goto('/?wx_forward=home&hospitalID=2101&businessType=0#/')
  await expect(screen('home->MAIN_TAB').getByText('北京澄湖医院')).toBeVisible()
  await tabs.getByText('服务').click()
  await page.getByRole('button', { name: '附近医院' }).click()

  await page.getByRole('button', { name: '大地图' }).click()
  await screen('detail_map').getByRole('button', { name: '北京松针中医诊所' }).last().click()
  await expect(page.getByRole('heading', { name: '北京松针中医诊所' })).toBeVisible()
  await page.goBack()
  await expect(screen('detail_map')).toBeVisible()
  // Away while the map still moves.
  await page.getByRole('button', { name: '缩小' }).evaluate((button: HTMLElement) => {
    // Both calls run in one task of the page, with no round trip to the test between them, so the
    // step back can't wait for the zoom to end.
    button.click()
    history.back()
  })

  const list = screen('surrounding_hospital')
  await list.getByRole('tab', { name: '诊所' }).click()
  // Once the hospital is hidden the filter has taken effect, and the next tap meets the filtered
  // list.
  await expect(list.getByText('北京澄湖医院')).toBeHidden()
  await list.getByRole('button', { name: '北京小满口腔诊所' }).click()
  await expect(screen('homeClinic').getByText('沈知夏')).toBeVisible()
  await page.goBack()
  await expect(list).toBeVisible()
  await page.goBack()
  await tabs.getByText('就医').click()
  await expect(screen('home->MAIN_TAB').getByText('北京澄湖医院')).toBeVisible()
  expect(errors).toEqual([])
})
