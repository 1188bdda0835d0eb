import { store } from '../core/operations'
import { accountByPhone } from './accounts'
import { departmentsOf, doctorsOf } from './departments'
import { hospitalOf } from './hospitals'
import { doctorAccount, everybody, patientAccount, personOf, profileOf } from './people'

interface Announcement {
  title: string
  /** Markup. */
  content: string
  /** "2026-12-20 09:30" */
  createTime: string
}
/** A patient group, which the messaging service knows as a team. */
export interface DemoGroup {
  groupId: string
  /** The team's id. */
  tid: string
  groupName: string
  groupLabel: string
  hospitalId: string
  deptCode: string
  /** The messaging account of the doctor who runs it. */
  owner: string
  /** Messaging accounts, each with the name that it bears in this group. */
  members: Map<string, string>
  /** Members who want no notices of it. */
  quiet: Set<string>
  /** The latest first. */
  announcements: Announcement[]
}

interface Description {
  hospitalId: string
  department: string
  name: string
  label?: string
  /** How many doctors of the department and how many patients there are, and with whom these begin. */
  doctors?: number
  patients?: number
  from?: number
  announcements?: Announcement[]
}

const yearNow = new Date().getFullYear()
const descriptions: Description[] = [
  {
    hospitalId: '2101',
    department: '心血管内科',
    name: '高血压自我管理群',
    label: '高血压',
    doctors: 3,
    patients: 24,
    announcements: [
      {
        title: '线上答疑',
        content:
          '<p>本周六 <b>19:30</b> 在群内答疑，主题：冬季如何平稳血压。</p><p>请提前把近一周的血压记录发到群里。</p>',
        createTime: `${yearNow}-01-12 09:30`,
      },
      {
        title: '入群须知',
        content: '<p>群内信息仅供参考，不能代替就诊。胸痛、呼吸困难时请立即拨打 120。</p>',
        createTime: `${yearNow}-01-02 08:00`,
      },
    ],
  },
  { hospitalId: '2101', department: '儿科', name: '宝宝成长交流群', doctors: 1, patients: 3, from: 4 },
  {
    hospitalId: '2101',
    department: '内分泌科',
    name: '糖友之家',
    label: '糖尿病',
    doctors: 2,
    patients: 12,
    from: 8,
  },
  {
    hospitalId: '2101',
    department: '心血管内科',
    name: '心脏支架术后康复群',
    label: 'null',
    patients: 9,
    from: 2,
  },
  {
    hospitalId: '2201',
    department: '骨科',
    name: '颈椎腰椎康复群',
    label: '康复锻炼',
    patients: 7,
    from: 11,
  },
  { hospitalId: '2601', department: '消化内科', name: '肠胃健康交流群', patients: 6, from: 5 },
]
/** Groups that the account which the README names belongs to from the start. */
const joined = 2

const firstGroups = () =>
  descriptions.map((description, place): DemoGroup => {
    const { hospitalId, department, name, label = '', doctors = 1, patients = 0, from = 0 } = description
    const { DEPT_CODE } = departmentsOf(hospitalId).find(({ DEPT_NAME }) => DEPT_NAME === department)!
    const accounts = [
      ...doctorsOf(hospitalId, DEPT_CODE)
        .slice(0, doctors)
        .map(({ DOCTOR_CODE }) => doctorAccount(DOCTOR_CODE)),
      ...everybody()
        .slice(from, from + patients)
        .map(({ yxUser }) => yxUser),
    ]
    const own = [place < joined && '13800138000', !place && '13800138040']
    for (const phone of own) if (phone) accounts.push(patientAccount(accountByPhone(phone)!.record.USER_ID))
    return {
      groupId: `gg${1001 + place}`,
      tid: String(66001 + place),
      groupName: name,
      groupLabel: label,
      hospitalId,
      deptCode: DEPT_CODE,
      owner: accounts[0],
      members: new Map(accounts.map((account) => [account, profileOf(account).nick])),
      quiet: new Set(),
      announcements: description.announcements ?? [],
    }
  })

export const groups = store(firstGroups)

/** By its own id or by that of its team. */
export const groupOf = (id?: string) =>
  groups.value.find(({ groupId, tid }) => id && [groupId, tid].includes(id))

export const groupsOf = (userId?: string) => {
  const account = personOf(userId)?.yxUser
  return groups.value.filter(({ members }) => account && members.has(account))
}

/** Those of a city or, without one, of its whole province. */
export const groupsIn = (provinceCode?: string, cityCode?: string) =>
  groups.value.filter(({ hospitalId }) => {
    const { PROVINCE_CODE, CITY_CODE } = hospitalOf(hospitalId)!.row
    return PROVINCE_CODE === provinceCode && (!cityCode || CITY_CODE === cityCode)
  })
