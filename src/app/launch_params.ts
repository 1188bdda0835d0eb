/**
 * What a value in the address that opens the app is. `secret`: it leaves the address bar at once. `login`: it logs
 * somebody in or leads to that, and counts until somebody logs in or off by hand. `person`: it says who somebody is, or
 * what of theirs a message is about, and goes when they log off.
 */
type Meaning = 'secret' | 'login' | 'person'

/** Every parameter that a link may have: one that is missing here can't be read. */
export const LAUNCH_PARAMS = {
  activationCode: ['person'],
  addClinicType: [],
  address: [],
  aps: [],
  BUSINESS_ID: [],
  businessCode: ['person'],
  businessType: [],
  client: ['login'],
  code: ['person'],
  consultOrderID: ['person'],
  credentials: ['secret', 'login', 'person'],
  deptCode: [],
  deptName: [],
  deptType: [],
  doctorCode: [],
  doctorDesc: [],
  doctorName: [],
  doctorTitle: [],
  email: ['person'],
  goodsInfo: [],
  guideNo: [],
  hospitalFilterEnable: [],
  hospitalID: [],
  hospitalId: [],
  hospitalName: [],
  idCard: ['person'],
  idNum: ['person'],
  inpNo: ['person'],
  isChild: [],
  isLogin: ['person'],
  isNeedAutoRegister: ['login'],
  isOnlyQueryHealthCardHos: [],
  isShortMessageUrl: ['login'],
  isShowAllTab: [],
  isTolkWx: [],
  messagePkValue: ['person'],
  mobile: ['person'],
  msgSourceFlag: ['person'],
  name: ['person'],
  noLoginAndPatient: [],
  notCheckUserVsId: [],
  objectid: ['person'],
  // The messaging app's name for whoever holds the phone: its payments need it, whoever logs in.
  openId: ['secret'],
  openid: ['secret'],
  patientType: [],
  phoneNumber: ['person'],
  publicServiceType: [],
  PublicServiceType: [],
  pushType: [],
  quillonhome: [],
  quillonhomepwd: ['secret', 'person'],
  regId: ['person'],
  registType: [],
  riskCode: [],
  riskUrl: ['login'],
  rushId: ['person'],
  SEND_ID: ['person'],
  showAllRouter: [],
  skipRoute: [],
  state: [],
  theme: [],
  token: ['person'],
  USER_ID: ['person'],
  userId: ['secret', 'person'],
  userid: ['secret', 'person'],
  userName: ['person'],
  userSource: [],
  userVsId: ['secret', 'person'],
  UUID: [],
  varnelAppQuickEvaluated: [],
  wx_forward: [],
  wxPublicService: ['login'],
  zenthMsgType: [],
} as const satisfies Record<string, readonly Meaning[]>
export type LaunchParam = keyof typeof LAUNCH_PARAMS

/** Links that name somebody by a path, and its parts in their order: "telappoint/2101/13800000000/9/key". */
export const LAUNCH_PATHS = {
  telappoint: {
    HOSPITAL_ID: [],
    PHONE_NUMBER: ['person'],
    TEL_USER_ID: ['person'],
    KEY: ['secret', 'person'],
  },
  insuranceToAPP: {
    APP_ROUTER: [],
    HOSPITAL_ID: [],
    REG_ID: ['person'],
    T_USER_ID: ['person'],
    USERVS_ID: ['person'],
    PHONE_NUMBER: ['person'],
    KEY: ['secret', 'person'],
  },
} as const satisfies Record<string, Record<string, readonly Meaning[]>>
type LaunchPath = keyof typeof LAUNCH_PATHS
/** What such a path says; a part that it lacks is absent. */
export type PathRecord<P extends LaunchPath> = { [N in keyof (typeof LAUNCH_PATHS)[P]]?: string }

/** Links don't all spell a name alike. */
const namesOf = (meaning: Meaning) =>
  Object.entries<readonly Meaning[]>(LAUNCH_PARAMS)
    .filter(([, meanings]) => meanings.includes(meaning))
    .map(([name]) => name.toLowerCase())
const NAMES = { secret: namesOf('secret'), login: namesOf('login'), person: namesOf('person') }

/** The parameters without those of that meaning. */
export const withoutParams = <T extends object>(meaning: Meaning, params: T) =>
  Object.fromEntries(
    Object.entries(params).filter(([name]) => !NAMES[meaning].includes(name.toLowerCase())),
  ) as T

const IN_QUERY = /([?&])([^?&=#]+)=[^&#]*/g
const IN_PATH = new RegExp(`(${Object.keys(LAUNCH_PATHS).join('|')})/([^?&#]*)`, 'g')

/** The address with nothing in place of the values of that meaning. */
export const withoutValues = (meaning: Meaning, address: string) =>
  address
    .replace(IN_QUERY, (pair, sign: string, name: string) =>
      NAMES[meaning].includes(name.toLowerCase()) ? `${sign}${name}=` : pair,
    )
    .replace(IN_PATH, (_, path: LaunchPath, parts: string) => {
      const meanings = Object.values<readonly Meaning[]>(LAUNCH_PATHS[path])
      const left = parts.split('/').map((part, at) => (meanings[at]?.includes(meaning) ? '' : part))
      return `${path}/${left.join('/')}`
    })

/** What the address says by such a path. */
export function pathIn<P extends LaunchPath>(path: P, address: string): PathRecord<P> {
  const [, ...found] = address.split(`${path}/`)
  // A reload finds the app's own address behind the path.
  const parts = found.pop()?.split('#')[0].split('/') ?? []
  return Object.fromEntries(
    Object.keys(LAUNCH_PATHS[path]).map((name, at) => [name, parts[at]]),
  ) as PathRecord<P>
}
