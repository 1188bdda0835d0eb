import { Refusal, store } from '../core/operations'
import { accounts } from './accounts'
import { departmentsOf, doctorsOf, type Doctor, sexOf } from './departments'
import { picture } from './pictures'

/** Somebody as the others in the patient groups see them. */
export interface Person {
  userId: string
  scUserId: string
  /** The account of the messaging service: "hvpa" and the user's id, "hvdr" and the doctor's code. */
  yxUser: string
  userPetname: string
  userPhoto: string
  sex: 1 | 2
  userPhone: string
  userRegion: string
}

export const patientAccount = (userId: string) => `hvpa${userId}`
export const doctorAccount = (doctorCode: string) => `hvdr${doctorCode}`

const portrait = (name: string, place: number) => {
  const [back, ink] = [
    ['#d8f1f3', '#0e5a66'],
    ['#fff0e2', '#8a4320'],
    ['#e9f6e4', '#2b6132'],
    ['#ece6f8', '#54398c'],
  ][place % 4]
  return picture(
    96,
    96,
    `<rect width="96" height="96" fill="${back}"/><text x="48" y="64" font-size="44" text-anchor="middle" fill="${ink}" font-family="sans-serif">${name[0]}</text>`,
  )
}

/** Patients who only take part in the groups; nobody logs in as them. */
const others: [name: string, sex: 1 | 2, region?: string][] = [
  ['阿山', 1, '北京市-北京市-朝阳区'],
  ['八月桂花', 2],
  ['晨跑老李', 1, '北京市-北京市-海淀区'],
  ['大海', 1],
  ['恩恩妈妈', 2, '北京市-北京市-朝阳区'],
  ['枫叶', 2],
  ['桂花糕', 2],
  ['海棠', 2, '北京市-北京市-西城区'],
  ['静听花开', 2],
  ['开心果', 1],
  ['老马识途', 1, '北京市-北京市-丰台区'],
  ['木棉', 2],
  ['南方的雪', 2, '浙江省-杭州市-西湖区'],
  ['平安是福', 1],
  ['秋水', 2],
  ['日出东方', 1],
  ['三哥', 1],
  ['桃子', 2],
  ['微风', 2],
  ['夕阳红', 1, '北京市-北京市-东城区'],
  ['云淡风轻', 1],
  ['知足常乐', 2],
  ['2楼王姐', 2],
  ['Lily', 2],
]

const firstPeople = () =>
  others.map(([userPetname, sex, userRegion = ''], place): Person => {
    const userId = String(810001 + place)
    return {
      userId,
      scUserId: `sc${userId}`,
      yxUser: patientAccount(userId),
      userPetname,
      // Not everybody has chosen a picture.
      userPhoto: place % 3 ? portrait(userPetname, place) : '',
      sex,
      userPhone: `139${String(10000001 + place * 1370)}`,
      userRegion,
    }
  })

const people = store(firstPeople)

/** Everybody, those who log in to the app among them. */
export function everybody(): Person[] {
  for (const { record } of accounts.value) {
    const { USER_ID, NAME, SEX, PHONE_NUMBER } = record
    if (people.value.some(({ userId }) => userId === USER_ID)) continue
    people.value.push({
      userId: USER_ID,
      scUserId: `sc${USER_ID}`,
      yxUser: patientAccount(USER_ID),
      userPetname: NAME || '用户',
      userPhoto: '',
      sex: Number(SEX) === 2 ? 2 : 1,
      userPhone: PHONE_NUMBER,
      userRegion: '',
    })
  }
  return people.value
}

/** By the id of the user, of their profile or of their messaging account. */
export const personOf = (id?: string) =>
  everybody().find(({ userId, scUserId, yxUser }) => id && [userId, scUserId, yxUser].includes(id))

/** The doctor behind a messaging account, with the hospital. */
export function doctorBehind(yxUser = ''): (Doctor & { HOSPITAL_ID: string }) | undefined {
  const [, code, hospitalId] = /^hvdr((\d{4})\d+)$/.exec(yxUser) ?? []
  if (!code) return
  const found = departmentsOf(hospitalId)
    .flatMap(({ DEPT_CODE }) => doctorsOf(hospitalId, DEPT_CODE))
    .find(({ DOCTOR_CODE }) => DOCTOR_CODE === code)
  return found && { ...found, HOSPITAL_ID: hospitalId }
}

/** How the messaging service shows an account. */
export function profileOf(yxUser: string) {
  const doctor = doctorBehind(yxUser)
  if (doctor) {
    const { DOCTOR_NAME } = doctor
    return { name: DOCTOR_NAME, nick: DOCTOR_NAME, icon: portrait(DOCTOR_NAME, 0), gender: sexOf(doctor) }
  }
  const { userPetname = '', userPhoto = '', sex = 1 } = personOf(yxUser) ?? {}
  return { name: userPetname, nick: userPetname, icon: userPhoto, gender: sex }
}

/** Who has become whose friend, the latest first, and the names that they gave each other. */
interface Friendship {
  friends: string[]
  remarks: Map<string, string>
}
const friendships = store(() => new Map<string, Friendship>())

export function friendshipsOf(userId: string): Friendship {
  const own = friendships.value.get(userId) ?? {
    friends: people.value.slice(0, 3).map((friend) => friend.userId),
    remarks: new Map([[people.value[1].userId, '同病房的桂花姐']]),
  }
  friendships.value.set(userId, own)
  return own
}

/** A name that people may give themselves. */
export function nameIn(text = '') {
  if (!/^[\u4e00-\u9fa5A-Za-z0-9 ]{1,10}$/.test(text))
    throw new Refusal('名称须为1到10个汉字、字母、数字或空格')
  return text
}
