import { AppConfig } from '@/app/AppConfig'

/** Pictures of nobody, which servers give doctors without a photo: our own sign does that. */
const NOBODY = /doctor_common_2_0_0\.png$|head_default_(fe)?male\.jpg$|head_default_man\.jpg$/

/** The address of a doctor's photo, for `DoctorPhoto`. */
export function doctorPhotoOf(path?: string | null) {
  if (!path || NOBODY.test(path)) return undefined
  return /^https?:\/\//i.test(path) ? path : AppConfig.SERVER_URL + path
}
