/*
 * Searches hospitals, departments, doctors and diseases for key words, and answers the disease
 * guide. The search returns one flat list whose INFO_TYPE tells the kinds apart: 1 hospital, 2
 * doctor, 3 department, 4 disease. The guide leads from a disease to its department names, and
 * from those names to open hospitals that have such departments. All of it is worked out per
 * request, and nothing is stored.
 */
import { operation, reply } from '../core/operations'
import { departmentsOf, doctorsOf } from '../world/departments'
import { diseaseOf, diseases } from '../world/diseases'
import { hospitals } from '../world/hospitals'

const SEARCH = 'multipleQuery/action/MultipleQueryActionC.jspx'
const GUIDE = 'triage/action/DiseaseGuideActionC.jspx'

/** No code, or that of the whole country, stands for every city; a province's for its own. */
function isIn(code: string | undefined, place: { CITY_CODE: string; PROVINCE_CODE: string }) {
  // "0000000" or no code fits every place; any other must equal the city's or the province's code
  // exactly.
  return !code || /^0+$/.test(code) || [place.CITY_CODE, place.PROVINCE_CODE].includes(code)
}

operation(SEARCH, 'queryMultipleInfo', ({ params }) => {
  // Text of nothing but spaces leaves no words and ends the search; every() on an empty list would
  // otherwise match everything.
  const words = (params.KEY_WORDS ?? '').split(/\s+/).filter(Boolean)
  if (!words.length) return { rows: [] }
  // Every word must occur, but each may be in a different text: "王 内科" fits a doctor 王 in 内科.
  const found = (...texts: string[]) => words.every((word) => texts.some((text) => text.includes(word)))
  const marked = (name: string) => words.filter((word) => name.includes(word))

  // Hospitals whose STATUS is not '1' appear only for USER_TYPE '1'.
  const places = hospitals
    .map(({ row }) => row)
    .filter((row) => isIn(params.CITY_CODE, row) && (row.STATUS === '1' || params.USER_TYPE === '1'))
  const rows = places.flatMap((hospital) => {
    const { HOSPITAL_ID, HOSPITAL_NAME, MAILING_ADDRESS } = hospital
    const { PROVINCE_CODE, PROVINCE_NAME, CITY_CODE, CITY_NAME } = hospital
    const place = { PROVINCE_CODE, PROVINCE_NAME, CITY_CODE, CITY_NAME }
    const where = { HOSPITAL_ID, HOSPITAL_NAME, MAILING_ADDRESS, ...place }
    // The type goes in front of the code, so a department and a doctor with the same code still
    // get different mapping IDs.
    const item = (INFO_TYPE: string, code: string) => ({
      INFO_TYPE,
      INFO_MAPPING_ID: `${INFO_TYPE}-${code}`,
      CITY_ID: CITY_CODE,
    })
    const departments = departmentsOf(HOSPITAL_ID)
    // Lets the name of a disease bring up the departments that treat it, even though their own
    // names do not contain the words.
    const treating = diseases.filter(({ name }) => found(name)).flatMap((disease) => disease.departments)
    return [
      ...(found(HOSPITAL_NAME)
        ? [
            {
              ...where,
              ...item('1', HOSPITAL_ID),
              PARTI_CIPLES_KEYS: marked(HOSPITAL_NAME),
              FEATURE_DEPTS: departments.slice(0, 3).map(({ DEPT_CODE, DEPT_NAME }) => ({
                DEPT_CODE,
                DEPT_NAME,
                ...item('3', DEPT_CODE),
              })),
            },
          ]
        : []),
      ...departments
        .filter(({ DEPT_NAME }) => found(DEPT_NAME) || treating.includes(DEPT_NAME))
        .map((department) => ({
          ...where,
          ...department,
          ...item('3', department.DEPT_CODE),
          PARTI_CIPLES_KEYS: marked(department.DEPT_NAME),
        })),
      ...departments
        .flatMap(({ DEPT_CODE }) => doctorsOf(HOSPITAL_ID, DEPT_CODE))
        .filter(({ DOCTOR_NAME, DEPT_NAME }) => found(DOCTOR_NAME, DEPT_NAME))
        .map((doctor) => ({
          ...where,
          ...doctor,
          ...item('2', doctor.DOCTOR_CODE),
          PARTI_CIPLES_KEYS: marked(doctor.DOCTOR_NAME),
        })),
    ]
  })
  // Diseases belong to no place, so they are added once after all hospitals and ignore CITY_CODE.
  // All words can be marked, since found has shown each to be in the name.
  const illnesses = diseases
    .filter(({ name }) => found(name))
    .map(({ id, name }) => ({ INFO_TYPE: '4', DISEASE_ID: id, DISEASE_NAME: name, PARTI_CIPLES_KEYS: words }))
  return { rows: [...rows, ...illnesses].map((row) => ({ ...row, RESULT_TYPE: '3' })) }
})

// Accepted and answered with null; nothing is recorded.
for (const op of ['saveSearchHotInfo', 'saveSearchKeyWord', 'enterSearch']) operation(SEARCH, op, () => null)

/** The disease guide has a way of its own to say yes and no. */
const found = (data: unknown) => reply({ status: 'SUCCESS', data })
/**
 * An ordinary reply with status FAIL, not a thrown Refusal.
 */
const unknown = () => reply({ status: 'FAIL', message: '没有找到这种疾病的资料' })

operation(GUIDE, 'info', ({ params }) => {
  const disease = diseaseOf(params.diseaseId)
  return disease ? found(disease.texts) : unknown()
})

operation(GUIDE, 'deptInfo', ({ params }) => {
  const disease = diseaseOf(params.diseaseId)
  if (!disease) return unknown()
  // The ID is only a position, K1, K2 and so on, within this disease; the request "real" goes by
  // juniorName.
  return found(disease.departments.map((juniorName, index) => ({ juniorId: `K${index + 1}`, juniorName })))
})

operation(GUIDE, 'real', ({ params }) => {
  // Several names may come joined by a bar: "内科|外科" finds departments with either name, compared
  // whole.
  const kinds = (params.juniorName ?? '').split('|')
  const departments = hospitals
    .filter(({ row }) => row.STATUS === '1')
    .flatMap(({ row }) =>
      departmentsOf(row.HOSPITAL_ID)
        .filter(({ DEPT_NAME }) => kinds.includes(DEPT_NAME))
        .map(({ DEPT_CODE, DEPT_NAME }) => ({
          hospitalCodeXian: row.HOSPITAL_ID,
          hospitalName: row.HOSPITAL_NAME,
          hospitalLogo: row.LOGO_PHOTO,
          provinceCode: row.PROVINCE_CODE,
          provinceName: row.PROVINCE_NAME,
          cityCode: row.CITY_CODE,
          cityName: row.CITY_NAME,
          hospitalAddress: row.MAILING_ADDRESS,
          deptCodeXian: DEPT_CODE,
          deptName: DEPT_NAME,
        })),
    )
  return found(departments)
})
