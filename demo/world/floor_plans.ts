/*
 * Describes the sites, buildings and floors of the demo hospitals and derives from them the plan
 * and the list of departments with directions. Everything starts from the areas table, reached
 * through areasOf, which gives an empty list for a hospital without an entry. floorPlan gives one
 * record a building, whose id buildingOf resolves; placedDepartments gives one record for each
 * department on each floor and lets way word the route. Floor tables are shared between hospitals,
 * so an edit to one shows at each hospital that uses it.
 */
import { hospitalOf } from './hospitals'
import { campus, type Ground } from './plan_pictures'

/**
 * The id has to be unique within a hospital, across all its sites, because buildingOf searches
 * them together and takes the first match.
 */
interface Building {
  id: string
  name: string
  /** Its corners on the area's picture, in units of a picture 300 wide: left, top, right, bottom. */
  at: [number, number, number, number]
  /** From the ground up; the ground floor's rooms are those that the picture shows. */
  floors: Record<string, string[]>
}

export interface Area extends Ground {
  /** Absent at a hospital with a single site. */
  name?: string
  buildings: Building[]
}

/** A department with its place, as the server lists it. */
export interface PlacedDepartment {
  HOSPITAL_ID: string
  HOSPITAL_NAME: string
  HOSPITAL_AREA?: string
  HOSPITAL_BUILD_NUMBER: string
  HOSPITAL_FLOOR_NUMBER: string
  HOSPITAL_FLOOR_DEPT: string
  HOSPITAL_COORD: string
  ROUTE: string
}

/**
 * The order within a floor matters: way works out the side and the distance from a department's
 * position, so inserting a name changes the directions of those after it.
 */
const clinics: Building['floors'] = {
  '1F': ['挂号收费处', '门诊药房', '便民门诊', '儿科', '服务台', '抽血室', '发热咨询', '骨科'],
  '2F': ['心血管内科', '呼吸与危重症医学科', '消化内科', '内分泌科', '神经内科', '肾内科'],
  '3F': ['普外科', '泌尿外科', '神经外科', '妇科', '产科', '生殖医学科'],
  '4F': ['眼科', '耳鼻咽喉头颈外科', '口腔科', '皮肤科', '中医科'],
  '5F': ['国际医疗部（特需门诊）', '疼痛科', '营养科', '心理门诊'],
}
const emergency: Building['floors'] = {
  '1F': ['急诊内科', '急诊外科', '抢救室', '急诊药房', '急诊收费', '清创室'],
  '2F': ['急诊观察区', '急诊重症监护室'],
}
const examinations: Building['floors'] = {
  B1: ['放射治疗科', '核医学科'],
  '1F': ['放射科', 'CT室', '磁共振室', '超声科', '心电图室', '检验科'],
  '2F': ['内镜中心', '肺功能室', '病理科'],
  '3F': ['血液透析中心', '输血科'],
}
/**
 * Has seven listed floors, more than five, so way sends visitors to the lift here, whereas the
 * five floors of the clinics also allow the escalator.
 */
const wards: Building['floors'] = {
  '1F': ['出入院处', '住院药房', '康复医学科', '探视接待', '营养餐厅', '医保办公室'],
  '3F': ['手术室', '麻醉科', '重症医学科'],
  '5F': ['心血管内科病区', '呼吸内科病区'],
  '6F': ['消化内科病区', '神经内科病区'],
  '8F': ['普外科病区', '骨科病区', '泌尿外科病区'],
  '10F': ['妇科病区', '产科病区', '新生儿科'],
  '12F': ['肿瘤科病区', '血液科病区'],
}
const eastClinics: Building['floors'] = {
  '1F': ['挂号收费处', '门诊药房', '全科医学科', '体检中心', '抽血室', '儿童保健科'],
  '2F': ['内科门诊', '外科门诊', '妇科', '中医科'],
  '3F': ['康复医学科', '针灸推拿科', '老年医学科'],
}

/**
 * The prefix keeps ids apart: "101" yields 1011 to 1014. The order counts as well, since some
 * hospitals take only the first buildings: a slice of three leaves out the wards, a slice of two
 * also the examinations.
 */
const main = (prefix: string): Building[] => [
  { id: `${prefix}1`, name: '门诊楼', at: [16, 176, 148, 264], floors: clinics },
  { id: `${prefix}2`, name: '急诊楼', at: [180, 188, 284, 264], floors: emergency },
  { id: `${prefix}3`, name: '医技楼', at: [16, 84, 122, 154], floors: examinations },
  { id: `${prefix}4`, name: '住院楼', at: [154, 22, 284, 100], floors: wards },
]

const areas: Record<string, Area[]> = {
  1001: [{ buildings: main('901'), gate: [164, '正门'], ponds: [[212, 130, 36, 17]] }],
  2101: [
    { name: '澄湖东路院区', buildings: main('101'), gate: [164, '南门'], ponds: [[218, 130, 40, 18]] },
    {
      name: '望京院区',
      buildings: [
        { id: '1021', name: '综合楼', at: [24, 150, 156, 238], floors: eastClinics },
        {
          id: '1022',
          name: '康复楼',
          at: [178, 60, 280, 132],
          floors: {
            '1F': ['康复评定室', '运动治疗室', '理疗室', '水疗室'],
            '2F': ['康复一病区', '康复二病区'],
          },
        },
      ],
      gate: [168, '西门'],
      ponds: [[84, 82, 46, 26]],
    },
  ],
  2201: [{ buildings: main('201'), gate: [164, '湖滨门'], ponds: [[214, 130, 36, 15]] }],
  2202: [{ buildings: main('202').slice(0, 3), gate: [164, '南门'], ponds: [[220, 66, 48, 30]] }],
  2401: [{ buildings: main('401').slice(0, 2), gate: [164, '正门'], ponds: [[100, 88, 60, 34]] }],
  2501: [{ buildings: main('501'), gate: [164, '南门'], ponds: [] }],
}

export const areasOf = (hospitalId = '') => areas[hospitalId] ?? []

/** One record a building. */
export const floorPlan = (hospitalId = '') =>
  areasOf(hospitalId).flatMap((area) => {
    // Drawn once for a site and shared by its buildings. Hospital 2101 therefore gets six records
    // with two pictures.
    const photo = campus(area)
    return area.buildings.map(({ id, at }) => ({
      HOSPITAL_AREA: area.name,
      HOSPITAL_FLOOR_PHOTO: photo,
      HOSPITAL_COORD: at.join(','),
      HEALTH_NAVIGATION_ID: id,
    }))
  })

export const buildingOf = (hospitalId = '', id = '') =>
  areasOf(hospitalId)
    .flatMap(({ buildings }) => buildings)
    .find((building) => building.id === id)

/**
 * The place counts from 0; even places lie left, odd ones right. On the ground floor of the
 * clinics the pharmacy has place 1: turn right, then 20 + 1 × 10 = 30 metres. On the second floor
 * endocrinology has place 3: right again, and the zone is floor(3 / 2) + 1 = 2.
 */
function way({ name, floors }: Building, floor: string, place: number) {
  // Some hospitals have not written every way down.
  if (floor === 'B1') return ''
  const side = place % 2 ? '右' : '左'
  if (floor === '1F') return `进${name}大厅后${side}转，直行${20 + place * 10}米`
  // Counts the floors listed, not the height of the building.
  const lift = Object.keys(floors).length > 5 ? '乘2号电梯' : '乘扶梯或电梯'
  return `进${name}后${lift}到${floor.replace('F', '楼')}，出电梯${side}转第${Math.floor(place / 2) + 1}个诊区`
}

/**
 * A name can occur more than once: at 2101 the rehabilitation department stands both in the wards
 * and at the second site. Tell such records apart by area, building and floor. The coordinates are
 * joined in the same way as in floorPlan, so the two lists can be matched.
 */
export function placedDepartments(hospitalId = ''): PlacedDepartment[] {
  const HOSPITAL_NAME = hospitalOf(hospitalId)?.row.HOSPITAL_NAME ?? ''
  return areasOf(hospitalId).flatMap((area) =>
    area.buildings.flatMap((building) =>
      Object.entries(building.floors).flatMap(([floor, departments]) =>
        departments.map((HOSPITAL_FLOOR_DEPT, place) => ({
          HOSPITAL_ID: hospitalId,
          HOSPITAL_NAME,
          HOSPITAL_AREA: area.name,
          HOSPITAL_BUILD_NUMBER: building.name,
          HOSPITAL_FLOOR_NUMBER: floor,
          HOSPITAL_FLOOR_DEPT,
          HOSPITAL_COORD: building.at.join(','),
          ROUTE: way(building, floor, place),
        })),
      ),
    ),
  )
}
