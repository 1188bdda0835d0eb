/** The department of the demo hospital with 300 doctors. */
const LARGE = '全院联合门诊'

/** Opens a large department and one of its doctors: milliseconds of script from each tap until the screen can be used. */
export async function bench(browser, options) {
  const context = await browser.newContext(options)
  const page = await context.newPage()
  const client = await context.newCDPSession(page)
  await client.send('Performance.enable')
  await client.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const script = async () => {
    const { metrics } = await client.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'ScriptDuration').value * 1000
  }
  const measure = async (open, usable) => {
    const before = await script()
    await open()
    await usable.waitFor()
    return (await script()) - before
  }
  const [list, doctor] = [[], []]
  try {
    await page.goto('/')
    await page.getByRole('button', { name: '预约挂号' }).click()
    const department = page.getByText(LARGE)
    const row = page.locator('.doctor-row').first()
    for (let round = 0; round < 5; round++) {
      // Only the departments in sight stand in the page.
      await page.getByPlaceholder('搜索科室关键词').fill(LARGE)
      list.push(await measure(() => department.click(), row))
      await page.waitForTimeout(500)
      doctor.push(await measure(() => row.click(), page.locator('.week-strip').first()))
      await page.waitForTimeout(500)
      for (let back = 0; back < 2; back++) {
        await page.goBack()
        await page.waitForTimeout(500)
      }
    }
  } finally {
    await context.close()
  }
  return { list, doctor }
}
