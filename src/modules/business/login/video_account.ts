import { DeploymentConfig } from '@/app/DeploymentConfig'
import type { CurrentUserRecord } from '@/common/records'

/** What the video kit wants to know of who logs in: phone, name, sex and a picture. */
export function videoAccount({ PHONE_NUMBER, NAME, SEX }: CurrentUserRecord) {
  const file = parseInt(String(SEX)) === 1 ? 'user_male.png' : 'user_female.png'
  const picture = `${DeploymentConfig.PICTURE_URL}/Official/PublicResource/DefaultDoctorPic/${file}`
  return [PHONE_NUMBER, NAME, SEX, picture]
}
