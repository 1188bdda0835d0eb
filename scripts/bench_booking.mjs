/** The department of the demo hospital with 300 doctors. */
const LARGE = '全院联合门诊'

/** Milliseconds of script that an action causes, with what runs after promises, which `ScriptDuration` leaves out. */
export async function scriptTime(client, action) {
  await client.send('Profiler.enable')
  await client.send('Profiler.start')
  await action()
  const { profile } = await client.send('Profiler.stop')
  const { nodes, samples, timeDeltas } = profile
  const ofApp = new Set()
  // Parents stand before their children. What the browser does for a function counts as the function's.
  for (const { id, callFrame, children = [] } of nodes) {
    if (callFrame.url.includes('/assets/')) ofApp.add(id)
    if (ofApp.has(id)) for (const child of children) ofApp.add(child)
  }
  return samples.reduce((sum, id, at) => sum + (ofApp.has(id) ? (timeDeltas[at + 1] ?? 0) : 0), 0) / 1000
}

/**
 * Opens a large department and one of its doctors: milliseconds of script until the screen can be used, for the department
 * from the arrival of its data, for the doctor from the tap.
 */
export async function bench(browser, options) {
  const context = await browser.newContext(options)
  const page = await context.newPage()
  const client = await context.newCDPSession(page)
  await client.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  let arrival = Promise.resolve()
  await page.route(/\.jspx|\/third/, async (route) => {
    await arrival
    await route.continue()
  })
  const measure = async (open, usable) => {
    let arrive
    arrival = new Promise((resolve) => (arrive = resolve))
    await open()
    await page.waitForTimeout(500)
    return scriptTime(client, async () => {
      arrive()
      await usable.waitFor()
    })
  }
  const [list, doctor] = [[], []]
  try {
    await page.goto('/')
    await page.getByRole('button', { name: '预约挂号' }).click()
    const department = page.getByText(LARGE)
    const rows = page.locator('.doctor-row', { hasText: '有号' })
    for (let round = 0; round < 5; round++) {
      // Only the departments in sight stand in the page.
      await page.getByPlaceholder('搜索科室关键词').fill(LARGE)
      list.push(await measure(() => department.click(), rows.first()))
      await page.waitForTimeout(500)
      // The list has brought the schedule, only the reviews are still to come: of a doctor that was not opened before.
      doctor.push(
        await scriptTime(client, async () => {
          await rows.nth(round).click()
          await page.getByText('条评价').or(page.getByText('暂无评价')).waitFor()
        }),
      )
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
