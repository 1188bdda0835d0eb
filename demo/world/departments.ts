/** The departments of the demo hospitals and the doctors who see patients there. */
export interface Department {
  DEPT_CODE: string
  DEPT_NAME: string
  /** The category. */
  SENIOR_CODE: string
}
export interface Doctor extends Department {
  DOCTOR_CODE: string
  DOCTOR_NAME: string
  /** 1 a woman. */
  DOCTOR_SEX: 0 | 1
  DOCTOR_TITLE: string
  /** What the doctor treats, and an introduction. */
  DOCTOR_DESC: string
  DOCTOR_DIC: string
}

/** Each kind of department with its category and what its doctors treat. */
const kinds: Record<string, [category: string, skills: string]> = {
  心血管内科: ['1', '高血压、冠心病、心力衰竭、心律失常'],
  呼吸与危重症医学科: ['1', '慢性咳嗽、哮喘、慢阻肺、肺部结节'],
  消化内科: ['1', '胃炎、胃溃疡、肠易激综合征、脂肪肝'],
  内分泌科: ['1', '糖尿病、甲状腺疾病、痛风、肥胖症'],
  神经内科: ['1', '头痛、眩晕、失眠、脑梗死恢复期'],
  肾内科: ['1', '慢性肾炎、肾功能不全、尿路感染'],
  普通外科: ['2', '胆囊结石、疝、甲状腺结节、痔疮'],
  骨科: ['3', '颈椎病、腰椎间盘突出、骨关节炎、骨折'],
  泌尿外科: ['2', '泌尿系结石、前列腺增生'],
  妇科: ['4', '月经不调、子宫肌瘤、卵巢囊肿'],
  产科: ['15', '孕期检查、高危妊娠、产后随访'],
  儿科: ['5', '小儿发热、咳嗽、腹泻、生长发育评估'],
  眼科: ['6', '近视、白内障、干眼症、青光眼'],
  耳鼻咽喉科: ['7', '过敏性鼻炎、中耳炎、声音嘶哑'],
  口腔科: ['8', '龋齿、牙周炎、智齿拔除'],
  皮肤科: ['9', '湿疹、荨麻疹、痤疮、带状疱疹'],
  中医科: ['13', '脾胃调理、失眠、更年期调理'],
  针灸推拿科: ['17', '颈肩腰腿痛、面瘫、偏头痛'],
  康复医学科: ['17', '中风后康复、骨折术后康复'],
  精神心理科: ['14', '焦虑、抑郁、睡眠障碍'],
}
const all = Object.keys(kinds)
/** By their own number, which ends the code of a hospital's department. */
export const allKinds: Department[] = all.map((DEPT_NAME, index) => ({
  DEPT_CODE: String(index + 1).padStart(2, '0'),
  DEPT_NAME,
  SENIOR_CODE: kinds[DEPT_NAME][0],
}))

const hospitals: Record<string, string[]> = {
  1001: ['心血管内科', '骨科', '儿科'],
  2101: all,
  2201: all,
  2202: all.filter((name) => !['产科', '精神心理科'].includes(name)),
  2203: ['儿科', '眼科', '耳鼻咽喉科', '口腔科', '皮肤科', '康复医学科'],
  2301: ['中医科', '针灸推拿科', '内分泌科', '骨科', '妇科'],
  2401: ['眼科'],
  2501: all.slice(0, 14),
  2601: all.slice(0, 8),
}

/** As the services outside the main server write it: 1 a man, 2 a woman. */
export const sexOf = ({ DOCTOR_SEX }: Pick<Doctor, 'DOCTOR_SEX'>) => (DOCTOR_SEX ? 2 : 1)

export const departmentsOf = (hospitalId = ''): Department[] =>
  (hospitals[hospitalId] ?? []).map((name) => {
    const kind = allKinds[all.indexOf(name)]
    return { ...kind, DEPT_CODE: hospitalId + kind.DEPT_CODE }
  })

const surnames = [...'沈顾叶陆程苏方许郑温江秦白余傅唐宋罗魏高']
const givenNames = ['知行', '明远', '一舟', '清和', '书瑶', '景然', '若兰', '怀瑾', '思齐', '云舒', '子衿']
const women = new Set(['书瑶', '若兰', '云舒', '子衿'])
const titles = ['主任医师', '副主任医师', '主治医师', '主治医师']
const largeTeam = [...titles, ...Array<string>(14).fill('主治医师')]

/** Always the same people for the same department. */
export function teamOf(department: Department, team: string[], skills: string): Doctor[] {
  const { DEPT_CODE, DEPT_NAME } = department
  const first = Number(DEPT_CODE) * 7
  return team.map((DOCTOR_TITLE, index) => {
    const givenName = givenNames[(first + index * 3) % givenNames.length]
    return {
      ...department,
      DOCTOR_CODE: `${DEPT_CODE}${index + 1}`,
      DOCTOR_NAME: surnames[(first + index * 7) % surnames.length] + givenName,
      DOCTOR_SEX: women.has(givenName) ? 1 : 0,
      DOCTOR_TITLE,
      DOCTOR_DESC: `擅长：${skills}`,
      // Not everybody has written one.
      DOCTOR_DIC:
        index === 3
          ? ''
          : `从事${DEPT_NAME}临床工作${Math.max(30 - index * 8, 5)}年，擅长${skills}的诊断与治疗，注重与患者沟通，参与多项临床研究。`,
    }
  })
}

export function doctorsOf(hospitalId = '', deptCode = ''): Doctor[] {
  const department = departmentsOf(hospitalId).find(({ DEPT_CODE }) => DEPT_CODE === deptCode)
  if (!department) return []
  const team = department.DEPT_NAME === '心血管内科' ? largeTeam : titles
  return teamOf(department, team, kinds[department.DEPT_NAME][1])
}
