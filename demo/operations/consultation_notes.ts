/*
 * Shows patients their consultation notes and pathology records, and takes in the pictures they
 * add. The sample notes stay as they were built; noteRow works out their current status and files
 * on each request from the bookings and the kept pictures. A note and its booking meet through the
 * reservationId. Access goes through own, which compares the note's ID number with those of the
 * caller's patients.
 */
import dayjs from 'dayjs'
import type {
  ConsultationNoteDetail,
  PathologyNoteDetail,
} from '../../src/modules/business/consulationnote/ConsulationNoteService'
import type { MaterialFile, NoteRecord } from '../../src/modules/business/consulationnote/notes'
import { type Call, operation, Refusal, store } from '../core/operations'
import { accountByPhone, ownAccount } from '../world/accounts'
import { bookableDoctorsOf } from '../world/booking_doctors'
import { bookings, stateOf } from '../world/bookings'
import { hospitalOf } from '../world/hospitals'
import { secondsLeft } from '../world/orders'
import { keepIllnessPicture, picturesUnder } from '../world/photos'

const NOTES = 'consultation/action/ConsultationRecordActionC.jspx'
const [ASKING, ASKED] = ['2201', '2101']
/**
 * The client sends a position in this list: FILE_TYPE '2' means INSPECTION.
 */
const FILE_TYPES = ['', 'EXAMINATION', 'INSPECTION', 'MEDICAL_RECORD', 'PACS', 'OTHER']

/**
 * The added idNo ties a note to its patient, and own filters on it.
 */
type Note = ConsultationNoteDetail & { idNo: string }

const sideOf = (hospitalId: string, deptCode: string) => {
  // Takes the department's first bookable doctor, so there must be at least one.
  const [doctor] = bookableDoctorsOf(hospitalId, deptCode)
  return {
    doctorDetail: {
      hospitalName: hospitalOf(hospitalId)?.row.HOSPITAL_NAME,
      deptName: doctor.DEPT_NAME,
      hospitalCodeXian: hospitalId,
      deptCodeXian: deptCode,
      doctorCodeXian: doctor.DOCTOR_CODE,
    },
  }
}

const notes = store((): Note[] => {
  const { patients } = accountByPhone('13800138000')!
  const [{ ID_NO: idNo = '', OFTEN_NAME: patientName }] = patients
  // Days are counted from the day the notes are built: 0 is that day and -9 is nine days before.
  // Each dept is appended to a hospital id, so '01' becomes '220101' on the asking side and
  // '210101' on the asked side.
  const states = [
    { status: 'toBePaid', payNavigation: 'immediatePay', type: 'MDT', dept: '01', day: 1 },
    { status: 'toBePaid', payNavigation: 'immediatePay', type: 'ORDINARY', dept: '04', day: 2 },
    { status: 'awaiting', type: 'MDT', dept: '05', day: 3 },
    { status: 'ongoing', type: 'MDT', dept: '03', day: 0 },
    { status: 'finished', type: 'MDT', dept: '08', day: -9 },
    { status: 'cancelled', type: 'ORDINARY', dept: '06', day: -30 },
  ]
  return states.map(({ dept, day, ...state }, index) => {
    // Nine hours after midnight in local time; the end is 1,800,000 ms, or half an hour, later.
    const startDate = dayjs().add(day, 'day').startOf('day').add(9, 'hour').valueOf()
    return {
      ...state,
      idNo,
      startDate,
      endDate: startDate + 1_800_000,
      doctorList: [sideOf(ASKING, ASKING + dept), sideOf(ASKED, ASKED + dept)],
      patientName,
      patientSex: 'MALE',
      patientAge: 40,
      patientIdCardNo: idNo,
      diseaseDescription: '反复胸闷半年，活动后加重，近两周夜间也有发作。',
      purpose: '冠心病？高血压2级',
      applyDto: { reservationId: `MDT${index + 1}`, startTime: startDate, variables: null },
      reservationPayment: null,
      fileList: [],
      CONSULTATION_FEE_TIPS: '会诊费用由申请医院和会诊医院共同收取，会诊开始后不能退费。',
      ...(state.status === 'finished' && {
        report: {
          opinion: '同意冠心病诊断。建议行冠状动脉CT，继续服用阿托伐他汀，三个月后复查血脂。',
          startTime: startDate,
          patientPhone: '138****8000',
          patientParameter: '血压 148/92 mmHg，心率 76 次/分',
          consultCode: 'HZ20261214',
          purpose: '明确诊断，制定治疗方案',
          medicalHistory: '高血压5年，规律服药。',
        },
      }),
    }
  })
})

/** How it stands after the patient has booked it. */
function noteRow(call: Call, note: Note): Note {
  const { applyDto } = note
  const fileList: MaterialFile[] = picturesUnder(String(applyDto?.reservationId)).map((url) => {
    // The kind of file is read from a '#' and a word at the end of the URL; without one the file
    // counts as OTHER.
    const [, fileType] = /#(\w+)$/.exec(url) ?? []
    return { source: 'PATIENT', url, fileType: fileType ?? 'OTHER' }
  })
  // Only a note that waits for payment can be changed by a booking, so the others keep their
  // stored status.
  if (note.status !== 'toBePaid') return { ...note, fileList }
  const booking = bookings.value.find(
    (booking) =>
      booking.USER_ID === call.userId &&
      booking.reservationId === String(note.applyDto?.reservationId) &&
      // What was not paid in time can be booked again.
      stateOf(booking) !== 'cancelled',
  )
  if (!booking) return { ...note, fileList }
  const { REG_ID, HOSPITAL_ID, PATIENT_ID, USER_ID, CARD_NO, CARD_TYPE, amount: AMOUNT } = booking
  const shared = { ...note, fileList, REG_ID, HOSPITAL_ID }
  // A booking that is neither cancelled nor unpaid moves the note on to 'awaiting'. This lives in
  // the answer only; the stored note still says 'toBePaid', so a lapsed booking makes it bookable
  // again.
  if (stateOf(booking) !== 'unpaid') return { ...shared, status: 'awaiting', PAY_STATUS: 2 }
  // The booking exists but is unpaid, so the client gets what it needs to continue that payment,
  // with the seconds left or 0 if there is no order.
  return {
    ...shared,
    ...{ PATIENT_ID, USER_ID, CARD_NO, CARD_TYPE, AMOUNT, MARK_DESC: '会诊费' },
    payNavigation: 'continuePay',
    appointType: 7,
    REMAIN_TIME: booking.order ? secondsLeft(booking.order) : 0,
  }
}

const own = (call: Call) => {
  const ids = ownAccount(call).patients.map(({ ID_NO }) => ID_NO)
  return notes.value.filter(({ idNo }) => ids.includes(idNo))
}

operation(NOTES, 'getAllConsultationRecordsActionC', (call) =>
  own(call)
    .filter(({ idNo }) => idNo === call.params.idCardNo)
    .map((note) => noteRow(call, note)),
)
operation(NOTES, 'getConsultationRecordDetailActionC', (call) => {
  // Searching within own means that another patient's reservation gets the same answer as an
  // unknown one.
  const found = own(call).find(({ applyDto }) => applyDto?.reservationId === call.params.reservationId)
  if (!found) throw new Refusal('没有找到该会诊记录')
  return noteRow(call, found)
})
operation(NOTES, 'uploadPictureActionC', ({ params, file }) => {
  const { RESERVATION_ID, FILE_TYPE } = params
  return keepIllnessPicture(RESERVATION_ID, file, undefined, FILE_TYPES[Number(FILE_TYPE)])
})

/**
 * The first record was submitted one day before the samples are built, the second thirteen days
 * before.
 */
const samples = store(() =>
  [
    { consultPatientKeyId: 'RPP1', consultationState: '00600020', payStatus: 2 },
    { consultPatientKeyId: 'RPP2', consultationState: '00600060', payStatus: 2 },
  ].map((sample, index): NoteRecord => ({
    ...sample,
    type: 'RPP',
    subTime: Date.now() - (index * 12 + 1) * 86_400_000,
    receiveHospitalName: hospitalOf(ASKED)?.row.HOSPITAL_NAME,
    deptName: '病理科',
    hospitalIdXian: ASKED,
  })),
)
operation(NOTES, 'getPathologyConsultationRecordsActionC', (call) => {
  const [{ ID_NO }] = accountByPhone('13800138000')!.patients
  // The samples belong to one patient. Both the requested ID number and the caller's own notes
  // must fit; otherwise the list is empty rather than refused.
  return call.params.idCardNo === ID_NO && own(call).length ? samples.value : []
})
operation(NOTES, 'getPathologyConsultationRecordDetailActionC', (call): PathologyNoteDetail => {
  const sample = samples.value.find((one) => one.consultPatientKeyId === call.params.consultPatientKeyId)
  if (!sample || !own(call).length) throw new Refusal('没有找到该病理记录')
  const [{ OFTEN_NAME, ID_NO }] = ownAccount(call).patients
  // The microscope findings and diagnosis are added for the state '00600060' only, so RPP2 has
  // them and RPP1 does not.
  return {
    subTime: sample.subTime,
    sex: '男',
    age: 40,
    inspectionHospital: hospitalOf(ASKING)?.row.HOSPITAL_NAME,
    pathologyTypeName: '常规病理',
    samplingSite: '胃窦黏膜',
    patientName: OFTEN_NAME,
    idNo: ID_NO,
    clinicalData: '胃镜示胃窦黏膜充血水肿。',
    generalView: '灰白色组织3块，最大径0.3cm。',
    ...(sample.consultationState === '00600060' && {
      mirrorDescription: '胃窦黏膜慢性炎，轻度肠上皮化生，未见异型增生。',
      diagnosticOpinion: '慢性萎缩性胃炎（轻度）。',
    }),
  }
})
