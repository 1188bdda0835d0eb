/** Whose something is, and at which hospital; what is absent may be anybody's, or anywhere. */
interface Belonging {
  USER_VS_ID?: string
  HOSPITAL_ID?: string
}

/** How requests name what belongs to somebody. */
const fields = {
  patient: ['userVsId', 'scUserVsId'],
  name: ['PATIENT_NAME', 'OFTEN_NAME', 'INPUT_NAME', 'patientName'],
  idNumber: ['ID_NO', 'idNo', 'idNum', 'idCardNo'],
  card: ['CARD_NO', 'cardNo', 'CARD_SHOW', 'PATIENT_ID', 'patientId', 'INPUT_PATIENT_ID', 'SYS_PATIENT_ID'],
  order: ['TRADE_NO', 'OUT_TRADE_NO', 'TRADE_ORDER_NO', 'ORDER_NO', 'out_trade_no'],
  booking: ['REG_ID', 'C_REG_ID', 'regId'],
  bill: ['REC_MASTER_ID', 'SERIAL_NO'],
  stay: ['INP_NO', 'INPATIENT_NO', 'INHOSPITAL_NO'],
  hospital: ['HOSPITAL_ID', 'hospitalId', 'HOSPITALID_TREE', 'hospitalCode', 'HOSPITAL_CODE'],
}
type Kind = keyof typeof fields
const kinds = new Map(
  Object.entries(fields).flatMap(([kind, names]) => names.map((name) => [name, kind as Kind])),
)

const lookups = new Map<Kind, (value: string) => Belonging[]>()
/** Says of the things of a kind whose they are: all that a value may stand for, nothing where nobody knows it. */
export function tellOwners(kind: Kind, look: (value: string) => Belonging[]) {
  lookups.set(kind, look)
}

/** The fields of a request, with those of the records that travel in it as JSON text. */
function* fieldsIn(value: unknown, name = ''): Generator<[name: string, value: string]> {
  if (typeof value === 'string' && /^[[{]/.test(value)) {
    try {
      yield* fieldsIn(JSON.parse(value), name)
    } catch {
      // A text that only begins like a record.
    }
  } else if (value && typeof value === 'object') {
    for (const [key, part] of Object.entries(value)) yield* fieldsIn(part, Array.isArray(value) ? name : key)
  } else yield [name, String(value ?? '')]
}

const doFit = (one?: string, other?: string) => !one || !other || one === other

/**
 * The field of a request that does not belong to the others. For whom and where the app acts at the moment travels with
 * every request: that counts only where no other field names the patient, or the hospital.
 */
export function strangerIn(params: Record<string, string>) {
  let together: Belonging[] = [{}]
  const belongs = (kind: Kind, value: string) => {
    const owners = (value && lookups.get(kind)?.(value)) || []
    if (!owners.length) return true
    together = together.flatMap((one) =>
      owners
        .filter(
          (other) => doFit(one.USER_VS_ID, other.USER_VS_ID) && doFit(one.HOSPITAL_ID, other.HOSPITAL_ID),
        )
        .map(({ USER_VS_ID, HOSPITAL_ID }) => ({
          USER_VS_ID: USER_VS_ID || one.USER_VS_ID,
          HOSPITAL_ID: HOSPITAL_ID || one.HOSPITAL_ID,
        })),
    )
    return together.length > 0
  }
  const named = [...fieldsIn(params)].filter(([name, value]) => kinds.has(name) && value)
  if (!named.some(([name]) => kinds.get(name) === 'hospital')) belongs('hospital', params.hospitalID)
  const [stranger] = named.find(([name, value]) => !belongs(kinds.get(name)!, value)) ?? []
  const isPatientNamed = together.some(({ USER_VS_ID }) => USER_VS_ID)
  return stranger ?? (isPatientNamed || belongs('patient', params.USER_VS_ID) ? undefined : 'USER_VS_ID')
}

let strangers: string[] = []
export const noteStranger = (what: string) => void strangers.push(what)
/** What was refused since the last call as not belonging together: a test that means it takes it. */
export function takeStrangers() {
  const taken = strangers
  strangers = []
  return taken
}
