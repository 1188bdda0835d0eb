/*
 * Leads from symptoms to diseases, and from there to departments and doctors. The guide steps
 * answer from fixed tables and need a main symptom before they give anything but the body parts.
 * The later lookups take department codes and search the demo's hospitals for matching
 * departments.
 */
import { operation, reply } from '../core/operations'
import { allKinds, departmentsOf, doctorsOf, sexOf } from '../world/departments'
import { hospitals } from '../world/hospitals'
import { accompanying, diseasesFor, origins, partsOf } from '../world/triage'

const GUIDE = 'triage/action/DiseaseGuideActionC.jspx'
const found = (data: unknown) => reply({ status: 'SUCCESS', data })
/**
 * A missing symptom is reported inside a normal reply with status FAIL, not thrown as a refusal.
 */
const unanswered = () => reply({ status: 'FAIL', message: '请先选择症状' })

operation('triage/action/BodyPositionActionC.jspx', 'initBodyPosition', () => null)

operation(GUIDE, 'bodyAndMain', ({ params }) => found(partsOf(params.role)))
operation(GUIDE, 'origin', ({ params }) => (params.mainId ? found(origins) : unanswered()))
operation(GUIDE, 'secondary', ({ params }) => (params.mainId ? found(accompanying) : unanswered()))
// Accompanying symptoms come as one string parted by bars. With none chosen, the list passed on
// holds a single empty string.
operation(GUIDE, 'disease', ({ params: { mainId, secondaryId = '' } }) =>
  mainId ? found(diseasesFor(mainId, secondaryId.split('|'))) : unanswered(),
)

operation('triage/action/DeptClassificActionC.jspx', 'getSameCityHospitalDepts', ({ params }) => {
  // The kind of a department is the last two characters of its code, so kind 01 finds 210101.
  // Several kinds are parted by bars.
  const kinds = (params.juniorCode ?? '').split('|')
  const rows = hospitals
    .filter(({ row }) => row.STATUS === '1' && row.CITY_CODE === params.cityCode)
    .flatMap(({ row }) =>
      departmentsOf(row.HOSPITAL_ID)
        .filter(({ DEPT_CODE }) => kinds.includes(DEPT_CODE.slice(-2)))
        .map(({ DEPT_CODE, DEPT_NAME }) => ({
          hospitalId: row.HOSPITAL_ID,
          hospitalName: row.HOSPITAL_NAME,
          hospitalAddress: row.MAILING_ADDRESS,
          provinceCode: row.PROVINCE_CODE,
          provinceName: row.PROVINCE_NAME,
          cityCode: row.CITY_CODE,
          cityName: row.CITY_NAME,
          deptCode: DEPT_CODE,
          deptName: DEPT_NAME,
        })),
    )
  // The demo knows no distances: the nearest are the last ones.
  if (params.sortType === 'nearby') rows.reverse()
  // A missing, zero or non-numeric value falls back to page 1 and size 10. Page 2 of size 10 takes
  // rows 10 to 19, and a page past the end is empty.
  const [page, size] = [Number(params.page) || 1, Number(params.size) || 10]
  return rows.slice((page - 1) * size, page * size)
})

operation('third:pay_consult/getConsultDoctorsBySeniorIds', '', ({ params }) => {
  // Senior codes are parted by commas here, unlike the junior codes above.
  const groups = (params.seniorDeptCodes ?? '').split(',')
  const doctorList = ['2101', '2201'].flatMap((hospitalId) => {
    const { HOSPITAL_NAME } = hospitals.find(({ row }) => row.HOSPITAL_ID === hospitalId)!.row
    // One doctor stands for each matching department, the first in its list. A department without
    // doctors adds nothing, because `slice` then gives an empty array.
    return departmentsOf(hospitalId)
      .filter(({ SENIOR_CODE }) => groups.includes(SENIOR_CODE))
      .flatMap(({ DEPT_CODE }) => doctorsOf(hospitalId, DEPT_CODE).slice(0, 1))
      .map((doctor) => ({
        seniorDeptCode: doctor.SENIOR_CODE,
        seniorDeptName: allKinds.find(({ SENIOR_CODE }) => SENIOR_CODE === doctor.SENIOR_CODE)?.DEPT_NAME,
        hospitalId,
        hospital: HOSPITAL_NAME,
        deptCode: doctor.DEPT_CODE,
        dept: doctor.DEPT_NAME,
        doctorCode: doctor.DOCTOR_CODE,
        name: doctor.DOCTOR_NAME,
        title: doctor.DOCTOR_TITLE,
        isOnline: 0,
        description: doctor.DOCTOR_DESC,
        sex: sexOf(doctor),
      }))
  })
  return { doctorList }
})
