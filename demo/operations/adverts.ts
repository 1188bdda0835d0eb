/*
 * Answers for the adverts on the home page, the text behind an advert and the introduction of a
 * hospital. Home adverts come from the fixed list here, while other advert ids are looked for
 * among the slides of the hospitals. Pictures are drawn by slide, and pages come from partnerPage.
 */
import { operation, Refusal } from '../core/operations'
import { hospitalOf, hospitals } from '../world/hospitals'
import { partnerPage } from '../world/partner_page'
import { slide } from '../world/pictures'

const ADVERT = 'advertisement/action/AdvappActionC.jspx'

const adverts = [
  {
    ADV_ID: '101',
    ADV_NAME: '护士上门 温暖到家',
    line: '换药 抽血 术后护理，足不出户',
    theme: 'leaf',
    ADV_CLASS: 1,
    ADV_LOCAL: partnerPage('护士上门 温暖到家'),
  },
  {
    ADV_ID: '102',
    ADV_NAME: '一份保障 全家安心',
    line: '住院津贴与门诊意外保障',
    theme: 'dawn',
    ADV_CLASS: 2,
    ADV_LOCAL: partnerPage('一份保障 全家安心'),
  },
  // A text of its own instead of a page.
  { ADV_ID: '103', ADV_NAME: '睡个好觉', line: '听医生讲讲睡眠那些事', theme: 'tea', ADV_CLASS: 1 },
] as const

// line and theme are taken out of the answer because they only feed the picture; line returns as
// the text for sharing.
operation(ADVERT, 'queryHomeAdvActionC', () =>
  adverts.map(({ line, theme, ...advert }) => ({
    ...advert,
    ADV_URL: slide(advert.ADV_NAME, line, theme),
    ADV_IS_SHARE: 1,
    ADV_SHARE_TITLE: advert.ADV_NAME,
    ADV_SHARE_DESCRIBE: line,
  })),
)

/** Nothing answers there: only secure addresses are offered, and the demo hospital has none. */
const websites: Record<string, string> = { 2201: 'https://www.yunlu.demo.invalid/' }

operation(ADVERT, 'queryAdvInfo', ({ params }) => {
  const id = params.ADV_ID ?? ''
  // Home adverts are tried first, and each of them gets the same sleep text.
  if (adverts.some(({ ADV_ID }) => ADV_ID === id)) return [{ ADV_HOSPITAL_INTRO: sleepTalk }]
  const owner = hospitals.find(({ slides }) => slides.some(({ ADV_ID }) => ADV_ID === id))
  if (!owner) throw new Refusal('该活动已结束')
  const { HOSPITAL_ID, HOSPITAL_NAME, MAILING_ADDRESS } = owner.row
  return [
    {
      ADV_HOSPITAL_INTRO: `<h3>${HOSPITAL_NAME}欢迎您</h3>
<p>手机上即可预约挂号、缴纳费用、查看报告。行动不便的患者可以联系门诊服务台安排轮椅和陪同人员。</p>
<p>门诊咨询：0571—88012345（8:00 至 17:30）</p><p>预约协助：13800138999</p><p>地址：${MAILING_ADDRESS}</p>`,
      ADV_LOCAL: websites[HOSPITAL_ID] ?? '',
    },
  ]
})
/**
 * Declared below the handler that uses it, which works because handlers run only after the whole
 * module has loaded. The same goes for introduction.
 */
const sleepTalk = `<p>每晚七点，睡眠门诊的医生在线讲解：怎样放松、怎样安排作息、什么时候需要就诊。</p>
<p>报名电话：0571-88012346</p>`

operation(ADVERT, 'queryHospitalIntroduceActionC', ({ params }) => {
  // An unknown hospital gives undefined here and not a refusal.
  const row = hospitalOf(params.hospitalId)?.row
  return (
    row && {
      ...row,
      HOSPITAL_SCORE: 4.8,
      SHOW_SCORE: true,
      ADV_HOSPITAL_INTRO: introduction(row.HOSPITAL_NAME),
      ADV_LOCAL: websites[row.HOSPITAL_ID] ?? '',
    }
  )
})
const introduction = (name: string) =>
  `<p>${name}集医疗、教学、科研与预防保健于一体，坚持以病人为中心，为周边居民提供全年不间断的诊疗服务。</p>
<p>医院设有三十余个临床和医技科室，心血管、骨科、儿科为重点专科，开放床位一千二百张。</p>
<p>门诊时间：周一至周日 8:00 — 17:30，急诊 24 小时开放。</p>`

operation(ADVERT, 'getInsurancePageUrl', () => partnerPage('保险'))
