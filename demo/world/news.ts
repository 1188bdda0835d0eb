/*
 * Makes up the news of a hospital on each call from fixed titles, storing nothing. newsTypes cuts
 * the list of types down to those a hospital has, and newsOf turns their titles into records with
 * an HTML body. The dates are counted back from today's midnight, so the news never grows old.
 */
import dayjs from 'dayjs'
import { hospitalOf } from './hospitals'
import { slide } from './pictures'

interface News {
  ID: string
  TYPEID: number
  C_TYPE: string
  TITLE: string
  ADDTIME: number
  BODY: string
}

const types = ['医院动态', '通知公告', '健康讲堂', '专家风采', '招聘信息', '党建工作']

/**
 * Keyed by the names in types. A type without an entry here still shows up in newsTypes, but
 * newsOf finds no articles for it.
 */
const titles: Record<string, string[]> = {
  医院动态: [
    '门诊楼三层改造完成，儿科与妇产科迁入新区域',
    '我院成功完成首例经导管主动脉瓣置换手术，八十三岁患者术后第五天康复出院',
    '新增自助服务机二十台，取号缴费不再排长队',
    '日间手术中心启用，当天手术当天回家',
    '互联网复诊服务覆盖全部慢性病科室',
    '住院部试行无陪护病房',
    '急诊与 120 实现信息互通，上车即入院',
    '夜间门诊开放时间延长至 21:00',
  ],
  通知公告: [
    '关于元旦假期门诊安排的通知',
    '关于调整部分检查项目预约方式的通知',
    '关于停车场出入口临时调整的通告',
    '流感疫苗接种开始预约',
    '关于启用电子票据、停止打印纸质发票的公告',
    '关于探视时间调整的通知',
    '关于医保个人账户家庭共济使用说明',
  ],
  健康讲堂: [
    '周三讲堂：膝关节疼痛的康复训练',
    '糖友会活动报名：和营养师一起做一顿饭',
    '孕妇学校十二月课程表',
    '在线直播：如何读懂您的体检报告',
    '心肺复苏免费培训，每人二十分钟学会救命技能',
  ],
}

const body = (hospital: string, title: string) => `<p>${title}。</p>
<p>为了给患者提供更便捷、更安心的就医体验，${hospital}持续改进服务流程。具体安排如下：</p>
<ul><li>请提前通过手机预约，按预约时段到院；</li><li>就诊当天请携带本人证件；</li><li>如有疑问，可到门诊一楼服务台咨询。</li></ul>
<p><img src="${slide('以病人为中心', hospital, 'sea')}" alt=""></p>
<p>感谢您的理解与支持。</p>`

const DAY = 86_400_000

/** How many types of news a hospital has; the others have none at all. */
const typeCounts: Record<string, number> = { 1001: 1, 2101: 3, 2201: 6, 2202: 3, 2203: 3, 2401: 2, 2501: 3 }

/**
 * Takes types from the front, so 2401 with its 2 gets 医院动态 and 通知公告. An unlisted or absent ID
 * gives an empty list.
 */
export const newsTypes = (hospitalId = '') => types.slice(0, typeCounts[hospitalId] ?? 0)

/** The newest first. */
export function newsOf(hospitalId = ''): News[] {
  const hospital = hospitalOf(hospitalId)?.row.HOSPITAL_NAME ?? ''
  const today = dayjs().startOf('day').valueOf()
  // Position counts: TYPEID is the index plus one. The third title of the second type is dated 2 *
  // 9 + 1 * 2 = 20 days before today.
  return newsTypes(hospitalId)
    .flatMap((C_TYPE, type) =>
      (titles[C_TYPE] ?? []).map((TITLE, at) => ({
        ID: `${hospitalId}-${type}-${at}`,
        TYPEID: type + 1,
        C_TYPE,
        TITLE,
        ADDTIME: today - (at * 9 + type * 2) * DAY,
        BODY: body(hospital, TITLE),
      })),
    )
    .sort((one, other) => other.ADDTIME - one.ADDTIME)
}
