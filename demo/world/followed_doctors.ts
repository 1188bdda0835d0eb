import { store } from '../core/operations'

/** Which doctors each patient follows. */
const followed = store(() => new Map<string, Set<string>>())
const keyOf = (hospitalId?: string, doctorCode?: string) => `${hospitalId}-${doctorCode}`

export const isFollowing = (userVsId: string, hospitalId?: string, doctorCode?: string) =>
  !!followed.value.get(userVsId)?.has(keyOf(hospitalId, doctorCode))

export function follow(userVsId: string, hospitalId?: string, doctorCode?: string, isOn = true) {
  const own = followed.value.get(userVsId) ?? new Set()
  followed.value.set(userVsId, own)
  if (isOn) own.add(keyOf(hospitalId, doctorCode))
  else own.delete(keyOf(hospitalId, doctorCode))
}

export const followersOf = (hospitalId: string, doctorCode: string) =>
  [...followed.value.values()].filter((own) => own.has(keyOf(hospitalId, doctorCode))).length
