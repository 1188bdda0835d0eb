/*
 * Keeps the demo's doctor logins and settles which doctor a call may act as. actingDoctor reads
 * the caller's account and accepts either the virtual code or the doctor bound to that account's
 * record. The logins sit in a store, and a page lists them with names found through nameOfDoctor.
 */
import { type Call, Refusal, store } from '../core/operations'
import { page } from '../core/pages'
import { ownAccount } from './accounts'
import { doctorOf } from './booking_doctors'

/** Doctors who can log in, in the hospital 2101. */
interface DoctorAccount {
  code: string
  password: string
  /** Has not set a password yet. */
  isNew: boolean
  phone: string
}

export const HOSPITAL = '2101'
/** Stands for nobody: what it shows is made up. */
export const VIRTUAL = 'HV01'

export const doctorAccounts = store((): DoctorAccount[] => [
  { code: '2101011', password: 'doctor123', isNew: false, phone: '13800138041' },
  { code: '2101012', password: 'first123', isNew: true, phone: '13800138042' },
  { code: '2101031', password: 'first123', isNew: true, phone: '' },
])

/**
 * A doctor's code is the department's code plus one character, so 2101011 is looked up in
 * department 210101. An unknown doctor gives an empty name.
 */
export const nameOfDoctor = (hospitalId = '', code = '') =>
  code === VIRTUAL ? '体验医生' : (doctorOf(hospitalId, code.slice(0, -1), code)?.DOCTOR_NAME ?? '')

/** The doctor whom the account is bound to; a virtual one shows made-up patients only. */
export function actingDoctor(call: Call, code?: string, hospitalId?: string) {
  const { record } = ownAccount(call)
  // The hospital passed in is ignored here: the virtual doctor belongs to HOSPITAL whatever the
  // caller sent.
  if (code === VIRTUAL) return { code, hospitalId: HOSPITAL, isVirtual: true }
  // Code and hospital must both match the record. The test for a missing code comes first because
  // an account without a bound doctor would otherwise match a call without a code, undefined being
  // equal to undefined.
  if (!code || record.DOCTOR_CODE !== code || record.DOCTOR_HOSPITAL_ID !== hospitalId)
    throw new Refusal('请先登录医生账号', { alertType: 'ALERT' })
  return { code, hospitalId, isVirtual: false }
}

page(
  '/demo/doctors',
  () => `<p>登录任一演示账号（如 13800138000，密码 demo123），选择北京澄湖医院，在「个人中心 → 设置 → 切换身份」中选择医生，即可用下列账号登录医生端。“先体验一下”不需要账号，只显示演示数据。</p>
    <table><tr><th>医生编码</th><th>姓名</th><th>密码</th><th>说明</th></tr>${doctorAccounts.value
      .map(
        ({ code, password, isNew, phone }) =>
          `<tr><td>${code}</td><td>${nameOfDoctor(HOSPITAL, code)}</td><td>${password}</td><td>${
            isNew
              ? `首次登录需要设置新密码${phone && `，验证码发送到 ${phone}`}`
              : '有就诊病人、关注者、评价和未读留言'
          }</td></tr>`,
      )
      .join('')}</table>
    <p>13800138001（周若宁）已绑定医生 2101011，切换身份时直接进入医生端。</p>
    <p>患者一侧：13800138000 在医院首页打开「医患互动」，可以给看过的医生留言；医生在「诊疗病人」中打开该病人即可回复。</p>`,
  '医生账号',
)
