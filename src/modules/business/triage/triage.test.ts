/*
 * Checks triage from the touched picture to the booking of a doctor. The first group tests the
 * geometry of the body pictures directly. The others start the app at a demo hospital, drive the
 * screens through their controllers and let time pass with app.pass before they look at the
 * result. Faults set with setFault are lifted again within the same test, so that the repeated
 * request can succeed.
 */
import { setFault } from '@demo/core/operations'
import { describe, expect, it, vi } from 'vitest'
import { startAtHospital } from '../appointment/testing'
import type { AuxiliarySymptomListController } from './AuxiliarySymptomListController'
import { BODY_POSITION, type BodyRegion, type Figure } from './BODY_POSITION'
import type { BodySymptomListController } from './BodySymptomListController'
import { contains, cornersOf, regionAt } from './body_map'
import type { DiagnosticInfoController } from './DiagnosticInfoController'
import type { DiagnosticResultController } from './DiagnosticResultController'
import type { TriageDisease } from './DiseaseGuideService'
import type { TriagePicController } from './TriagePicController'
import type { TriageSelectDeptController } from './TriageSelectDeptController'

const { bodyInfo } = BODY_POSITION

describe('the pictures', () => {
  // Three figures with two sides each make six pictures, and each becomes a test of its own.
  const pictures = (['man', 'woman', 'child'] as Figure[]).flatMap((figure) =>
    (['front', 'back'] as const).map((side) => [figure, side] as const),
  )

  it.each(pictures)('every part that the %s has at the %s can be hit', (figure, side) => {
    const polygons = BODY_POSITION[figure][side]
    // Tries a grid of 200 by 200 points from the upper left corner of the part's polygon. Step 201
    // stands for column 1 of row 1, that is left + 1.5 and top + 1.5. The halves keep the points
    // off edges that run along whole numbers.
    const canBeHit = ({ BODY_ID }: BodyRegion) => {
      const corners = cornersOf(polygons[BODY_ID])
      const [left, top] = [0, 1].map((axis) => Math.min(...corners.map((corner) => corner[axis])))
      for (let at = 0; at < 200 * 200; at++) {
        const [x, y] = [left + (at % 200) + 0.5, top + Math.floor(at / 200) + 0.5]
        // The search goes through all parts, not just this polygon. regionAt returns the first
        // match, so a part that is wholly covered by earlier ones in the list counts as missed.
        if (regionAt(polygons, bodyInfo, x, y)?.BODY_ID === BODY_ID) return true
      }
      return false
    }
    // A part without a polygon on this picture is not drawn there and is left out. Comparing with
    // an empty list makes a failure name the parts that were missed.
    const missed = bodyInfo.filter((region) => polygons[region.BODY_ID] && !canBeHit(region))
    expect(missed).toEqual([])
  })

  // The points fix which part wins at a place, and the last row fixes that a point outside the
  // figure gives no part at all.
  it.each<[Figure, 'front' | 'back', number, number, string | undefined]>([
    ['child', 'front', 170, 106, '鼻部'],
    ['child', 'front', 153, 111, '面部'],
    ['child', 'front', 170, 250, '阴部'],
    ['woman', 'front', 180, 135, '乳房'],
    ['man', 'front', 110, 92, '右肘部'],
    ['man', 'back', 110, 150, '腰背部'],
    ['man', 'back', 30, 30, undefined],
  ])('the %s has at the %s at %i, %i: %s', (figure, side, x, y, name) =>
    expect(regionAt(BODY_POSITION[figure][side], bodyInfo, x, y)?.BODY_NAME).toBe(name),
  )

  // In the square from 0 to 10 the middle is inside, but x = 0 is not, because the bounds are
  // strict. For the same reason the triangle does not contain its own corner 0, 5. Two corners are
  // fewer than the three that a polygon needs.
  it.each([
    ['0,0,10,0,10,10,0,10', 5, 5, true],
    ['0,0,10,0,10,10,0,10', 0, 5, false],
    ['0,5,10,0,10,10', 0, 5, false],
    ['0,0,10,10', 5, 5, false],
    ['', 0, 0, false],
  ])('%s contains %i, %i: %s', (polygon, x, y, isInside) => expect(contains(polygon, x, y)).toBe(isInside))
})

/**
 * Only the junior id varies between the tests; it is what the department search sends as
 * juniorCode.
 */
const disease = (juniorId: string): TriageDisease => ({
  diseaseName: '冠心病',
  diseaseCode: 'D006',
  senior: [{ juniorId, juniorName: '心血管内科', seniorId: '1' }],
})

it('whoever leaves the picture right after a tap is not led back into its symptoms', async () => {
  const app = await startAtHospital('2201')
  const picture = await app.go<TriagePicController>('triageMain')
  picture.tap(232, 130)
  document.body.dispatchEvent(new MouseEvent('click', { clientY: 300, bubbles: true }))
  // Going back happens before any time has passed. The wait that follows is as long as the one
  // after which the next test finds the symptoms open, so a pending opening would show here.
  app.router.back()
  await app.pass(600)
  // The part stays marked as touched although its symptoms never open.
  expect([picture.touched?.BODY_NAME, app.router.name]).toEqual(['胸部', 'home->MAIN_TAB'])
})

it('leads from a touched part to what it may be', async () => {
  const app = await startAtHospital('2201')
  const picture = await app.go<TriagePicController>('triageMain')
  picture.tap(245, 45)
  // Of two taps in quick succession the later one decides, so the symptoms open for 胸部.
  picture.tap(232, 130)
  document.body.dispatchEvent(new MouseEvent('click', { clientY: 300, bubbles: true }))
  await app.pass(600)
  const symptoms = app.router.shown!.scope as BodySymptomListController
  // A function, because partIndex changes below. It keeps reading the first symptom screen even
  // after `again` is open, which works since both then have part 0 open.
  const open = () => symptoms.parts.data![symptoms.partIndex]
  expect([symptoms.opened.title, open().bodyName]).toEqual(['胸部', '胸部'])

  // The part chosen in the list is open the next time.
  symptoms.partIndex = 0
  symptoms.goPicture()
  await app.pass()
  // The picture controller from the start is used again: it has survived the visit to the symptoms
  // and knows the part last opened.
  picture.openSymptoms()
  await app.pass()
  const again = app.router.shown!.scope as BodySymptomListController
  expect(again.partIndex).toBe(0)

  again.selectMain(open().symptoms![0])
  await app.pass()
  const more = await app.go<AuxiliarySymptomListController>('auxiliarySymptomList', {
    figure: 'man',
    main: open().symptoms![0],
    origin: { id: 'O1', name: '突然出现' },
  })
  // Going on without any chosen symptom only brings up the request to choose one.
  more.goOn()
  expect(app.get('Overlays').toast?.content).toBe('请选择伴随症状')
  const [a, b, c] = more.symptoms.data!
  // The second toggle of b takes it back, which leaves a and c.
  for (const symptom of [a, b, c, b]) more.toggle(symptom)
  more.goOn()
  await app.pass()
  const result = app.router.shown!.scope as DiagnosticResultController
  expect(result.opened.accompanying).toEqual([a, c])
  expect(result.diseases.data!.map(({ diseaseName }) => diseaseName)).toEqual(['偏头痛', '高血压', '颈椎病'])
  // The percentage is cut, not rounded: 85.6 reads 85. Blanks around the number are dropped, and a
  // missing value gives an empty text.
  expect(
    ['85.6', ' 90 ', undefined].map((correlation) => result.percentOf({ ...disease(''), correlation })),
  ).toEqual(['85', '90', ''])
})

it('asks again for what was refused', async () => {
  const app = await startAtHospital('2201')
  setFault('bodyAndMain', 'refuse')
  const screen = await app.go<BodySymptomListController>('bodySymptomList')
  expect(screen.parts.status.state).toBe('refused')
  // The fault has to go before load is called, so that the same screen can recover without being
  // opened anew.
  setFault('bodyAndMain', null)
  screen.parts.load()
  await app.pass()
  expect(screen.parts.data!.length).toBeGreaterThan(20)
})

describe('the departments of the city', () => {
  it('come nearest first only where the user is', async () => {
    const app = await startAtHospital('2201')
    app
      .get('HospitalSelectorService')
      .selectHospital((await import('@demo/world/hospitals')).hospitalOf('2201')!.row)
    await app.pass()
    const screen = await app.go<TriageSelectDeptController>('triageSelectDept', { disease: disease('01') })
    screen.departments.load()
    await app.pass()
    const hospitals = () => screen.departments.rows.map(({ hospitalId }) => hospitalId)
    expect(hospitals()).toEqual(['2201', '2202'])

    const locate = vi.spyOn(app.get('NearbyHospitalService'), 'locate')
    const point = { latitude: 30, longitude: 120 }
    // The replacement answers at once. Both calls use the same point, so only the name of the city
    // decides: 北京市 leaves the order alone, 杭州市 puts the nearest first.
    locate.mockImplementation((onFound) => void onFound(point, { city: '北京市', district: '' }))
    screen.sort()
    await app.pass()
    expect([screen.isNearestFirst, hospitals()]).toEqual([false, ['2201', '2202']])
    locate.mockImplementation((onFound) => void onFound(point, { city: '杭州市', district: '' }))
    screen.sort()
    await app.pass()
    expect([screen.isNearestFirst, hospitals()]).toEqual([true, ['2202', '2201']])
  })

  it.each([
    ['another district of Beijing', { city: '北京市', district: '海淀区' }, true],
    ['Tianjin', { city: '天津市', district: '和平区' }, false],
  ])('come nearest first in Beijing for who is in %s: $2', async (_, place, isNear) => {
    const app = await startAtHospital('2101')
    app
      .get('HospitalSelectorService')
      .selectHospital((await import('@demo/world/hospitals')).hospitalOf('2101')!.row)
    await app.pass()
    // The hospital's cityName holds a district here. A user in 海淀区 must still count as being in
    // the same city, so comparing this name with the place found would not be enough.
    expect(app.get('Current').hospital.cityName).toBe('朝阳区')
    const screen = await app.go<TriageSelectDeptController>('triageSelectDept', { disease: disease('01') })
    vi.spyOn(app.get('NearbyHospitalService'), 'locate').mockImplementation(
      (onFound) => void onFound({ latitude: 40, longitude: 116 }, place),
    )
    screen.sort()
    await app.pass()
    expect(screen.isNearestFirst).toBe(isNear)
  })

  it('stay in their city and their order, whatever comes between', async () => {
    const app = await startAtHospital('2201')
    const { hospitalOf } = await import('@demo/world/hospitals')
    const become = async (id: string) => {
      app.get('HospitalSelectorService').selectHospital(hospitalOf(id)!.row)
      await app.pass()
    }
    await become('2201')
    const screen = await app.go<TriageSelectDeptController>('triageSelectDept', { disease: disease('01') })
    const locate = vi.spyOn(app.get('NearbyHospitalService'), 'locate')
    locate.mockImplementation(
      (onFound) => void onFound({ latitude: 30, longitude: 120 }, { city: '杭州市', district: '' }),
    )
    // The current hospital changes while the screen is open. The reload must still ask for the
    // city with which the screen was opened, hence the rows of 2201 and 2202.
    await become('2101')
    screen.departments.load()
    await app.pass()
    const hospitals = () => screen.departments.rows.map(({ hospitalId }) => hospitalId)
    expect(hospitals()).toEqual(['2201', '2202'])
    setFault('getSameCityHospitalDepts', 'refuse')
    screen.sort()
    await app.pass()
    // A refused sort changes neither the flag nor the rows; the same call succeeds once the fault
    // is lifted.
    expect([screen.isNearestFirst, hospitals()]).toEqual([false, ['2201', '2202']])
    setFault('getSameCityHospitalDepts', null)
    screen.sort()
    await app.pass()
    expect([screen.isNearestFirst, hospitals()]).toEqual([true, ['2202', '2201']])
  })

  it('lead into booking at their hospital', async () => {
    const app = await startAtHospital('2201')
    app
      .get('HospitalSelectorService')
      .selectHospital((await import('@demo/world/hospitals')).hospitalOf('2201')!.row)
    await app.pass()
    const screen = await app.go<DiagnosticInfoController>('diagnosticInfo', {
      figure: 'man',
      disease: disease('01'),
    })
    // Four doctors show at first although there are more.
    expect([screen.summary.slice(0, 4), screen.shownDoctors.length, screen.hasMoreDoctors]).toEqual([
      '供应心脏',
      4,
      true,
    ])
    screen.departments.load()
    await app.pass()
    // The second row belongs to 2202 while 2201 is current, so booking has to switch the hospital
    // as well as the screen.
    screen.book(screen.departments.rows[1])
    await app.pass()
    expect([app.router.name, app.get('Current').hospital.id]).toEqual(['appointment_doctor', '2202'])
  })
})
