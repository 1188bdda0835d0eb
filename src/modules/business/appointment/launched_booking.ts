import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import '@/common/Current'
import type { UrlInfoParams } from '@/common/records'
import { decodeAddress } from '@/modules/business/login/launch_text'
import { injector } from '@/screen_framework/injector'
import type { Opened, StateName } from '@/screen_framework/states'
import '../login/LoginService'

const deptOf = ({ deptCode, deptName }: UrlInfoParams) => ({
  DEPT_CODE: decodeAddress(deptCode),
  DEPT_NAME: decodeAddress(deptName),
  IS_ONLINE: '0',
})

/** The department that the address that opened the app names: for a list of doctors that was opened with none. */
export const launchedDept = (launch: UrlInfoParams): Opened['appointment_doctor'] | null =>
  launch.deptCode ? { SELECT_DEPTGROUPDATA: deptOf(launch) } : null

/** By business type: doctors' cards, and codes that show a doctor to a guest. */
const [CARD, GUEST] = ['1', '6']
const CONSULTATION = '10'

/** The doctor that it names: for a doctor's page that was opened with none. */
export function launchedDoctor(launch: UrlInfoParams): Opened['doctor_info'] | null {
  if (!launch.doctorCode) return null
  const { wx_forward, businessType = '' } = launch
  // The types of QR codes are numbers of their own.
  const isCode = wx_forward !== 'doctor_info'
  const dept = deptOf(launch)
  return {
    SELECT_DEPTGROUPDATA: dept,
    doctorInfo: {
      ...dept,
      HOSPITAL_ID: launch.hospitalID || launch.hospitalId,
      HOSPITAL_NAME: decodeAddress(launch.hospitalName),
      DOCTOR_CODE: decodeAddress(launch.doctorCode),
      DOCTOR_NAME: decodeAddress(launch.doctorName) ?? '',
      DOCTOR_TITLE: decodeAddress(launch.doctorTitle),
      DOCTOR_DESC: decodeAddress(launch.doctorDesc),
      // Back leads home.
      ROOT_NAME: isCode && businessType !== GUEST ? 'doctor_patient_relation' : undefined,
    },
    activeTab: isCode || businessType === CONSULTATION ? 1 : 0,
    isFollowed: isCode && businessType === CARD,
  }
}

/** For the screen that the address asked for, when it is left: what comes next is nothing of that address. */
export function forgetLaunch(state: StateName) {
  if (injector.get('Current').launch.wx_forward !== state) return
  injector.get('CacheServiceBus').getMemoryCache().remove(CACHE_CONSTANTS.MEMORY_CACHE.URL_INFO_HOSPITAL)
  injector.get('LoginService').isWeiXinReqFlag = 0
}
