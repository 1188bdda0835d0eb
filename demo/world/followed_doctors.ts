/*
 * Keeps a set of followed doctors for each patient, not for each account. Hospital and doctor are
 * joined into one text key, which follow, isFollowing and followersOf build alike through keyOf
 * and followedBy takes apart again.
 */
import { store } from '../core/operations'
import { accountByPhone } from './accounts'

/** Which doctors each patient follows. */
const followed = store(() => {
  const [first] = accountByPhone('13800138000')!.patients
  return new Map([[first.USER_VS_ID, new Set(['2101-2101051', '2201-2201031'])]])
})
/**
 * The hyphen separates the parts when followedBy splits the key, so neither code may contain one.
 */
const keyOf = (hospitalId?: string, doctorCode?: string) => `${hospitalId}-${doctorCode}`

export const isFollowing = (userVsId: string, hospitalId?: string, doctorCode?: string) =>
  !!followed.value.get(userVsId)?.has(keyOf(hospitalId, doctorCode))

/**
 * Following twice or unfollowing a doctor who is not followed changes nothing in the set.
 */
export function follow(userVsId: string, hospitalId?: string, doctorCode?: string, isOn = true) {
  const own = followed.value.get(userVsId) ?? new Set()
  followed.value.set(userVsId, own)
  if (isOn) own.add(keyOf(hospitalId, doctorCode))
  else own.delete(keyOf(hospitalId, doctorCode))
}

export const followersOf = (hospitalId: string, doctorCode: string) =>
  [...followed.value.values()].filter((own) => own.has(keyOf(hospitalId, doctorCode))).length

export const followedBy = (userVsId: string) =>
  [...(followed.value.get(userVsId) ?? [])].map((key) => {
    // The department is the doctor's code without its last character: 2101051 gives 210105.
    const [hospitalId, doctorCode] = key.split('-')
    return { hospitalId, doctorCode, deptCode: doctorCode.slice(0, -1) }
  })
