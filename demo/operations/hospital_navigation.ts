/*
 * Helps people find their way in a hospital: the floor plan, a search for departments, the floors
 * of a building and the place of one department. The handlers read the shared floor plans and
 * change nothing. spell supplies the pinyin for the search and the department list.
 */
import { pinyin } from 'pinyin-pro'
import { operation, Refusal } from '../core/operations'
import { buildingOf, floorPlan, placedDepartments } from '../world/floor_plans'

const NAVIGATION = 'health/action/HospitalNavigationActionC.jspx'

/** Departments that treat people online. */
const online = ['心血管内科', '内分泌科', '皮肤科', '儿科']
/** Departments without a place of their own on the plan. */
const unplaced = ['临床药学科', '医学心理科', '变态反应科']

/** Full pinyin and its initials, in capitals. */
function spell(name: string) {
  // Full-width brackets are removed first so they don't end up in the spelling. Syllables come as
  // an array because the initials need their borders: 骨科 gives GUKE and GK.
  const syllables = pinyin(name.replace(/[（）]/g, ''), { toneType: 'none', type: 'array' })
  const join = (parts: string[]) => parts.join('').toUpperCase()
  return { full: join(syllables), initials: join(syllables.map((syllable) => syllable.charAt(0))) }
}

operation(NAVIGATION, 'queryfloor', ({ params }) => floorPlan(params.hospitalID))

operation(NAVIGATION, 'getHospitalSerchResult', ({ params }) => {
  // This hospital is always refused here, which shows the client's error case.
  if (params.hospitalId === '2401') throw new Refusal('科室位置正在更新，请稍后再查')
  // Capitals match the form of spell. Full pinyin must begin with the words, while the name and
  // the initials may contain them anywhere; empty words match every department.
  const words = (params.KEY_WORDS ?? '').toUpperCase()
  return placedDepartments(params.hospitalId)
    .map((row) => {
      const { full, initials } = spell(row.HOSPITAL_FLOOR_DEPT)
      return { ...row, HOSPITAL_FLOOR_DEPT_PINYIN: full, HOSPITAL_FLOOR_DEPT_SZM: initials }
    })
    .filter(
      (row) =>
        row.HOSPITAL_FLOOR_DEPT_PINYIN.startsWith(words) ||
        [row.HOSPITAL_FLOOR_DEPT, row.HOSPITAL_FLOOR_DEPT_SZM].some((text) => text.includes(words)),
    )
})

operation(NAVIGATION, 'queryBuildFloorInfo', ({ params }) => {
  const building = buildingOf(params.hospitalID, params.navigationId)
  if (!building) throw new Refusal('没有找到这栋楼')
  // One row per floor, with its departments joined into one text.
  return Object.entries(building.floors).map(([floor, departments]) => ({
    HOSPITAL_BUILD_NUMBER: building.name,
    HOSPITAL_FLOOR_NUMBER: floor,
    HOSPITAL_FLOOR_DEPT: departments.join('、'),
  }))
})

operation(NAVIGATION, 'queryDepartFloor', ({ params: { hospitalId, DEPART, hospitalArea } }) => {
  const found = placedDepartments(hospitalId).filter(
    ({ HOSPITAL_FLOOR_DEPT }) => HOSPITAL_FLOOR_DEPT === DEPART,
  )
  // Prefers the place in the asked area and otherwise takes the first one with that name.
  const place = found.find(({ HOSPITAL_AREA }) => HOSPITAL_AREA === hospitalArea) ?? found[0]
  if (!place) throw new Refusal('暂未标注该科室的位置')
  const { HOSPITAL_COORD, ROUTE, HOSPITAL_AREA } = place
  return { HOSPITAL_COORD, ROUTE, HOSPITAL_AREA }
})

operation(NAVIGATION, 'getDepartInfoList', ({ params: { hospitalId = '' } }) => {
  const placed = placedDepartments(hospitalId).map(({ HOSPITAL_FLOOR_DEPT }) => HOSPITAL_FLOOR_DEPT)
  // Keeps only names ending in 科 or 门诊, so other places on the plan don't appear as departments.
  const names = placed.filter((name) => /科$|门诊$/.test(name))
  // Unplaced departments are added only if the hospital has placed ones. Repeats go before
  // numbering, and codes follow position: the third name gets 3003, so a change of order changes
  // the codes.
  return [...new Set([...names, ...(names.length ? unplaced : [])])].map((DEPT_NAME, index) => ({
    HOSPITAL_ID: hospitalId,
    DEPT_NAME,
    DEPT_CODE: String(3001 + index),
    FULL_UPPER_SPELL: spell(DEPT_NAME).full,
    IS_ONLINE: online.includes(DEPT_NAME) ? 1 : 0,
  }))
})
