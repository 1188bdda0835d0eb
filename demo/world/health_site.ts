/*
 * Registers a small site of articles: two list pages with the same content, a page for each
 * article and a personal page. The lists are meant to stand in a frame, so their buttons do not
 * navigate but post the article's number to the parent window, which decides what to open. That
 * number and the path of the article's page both come from the position in `articles`, counted
 * from 1.
 */
import { page } from '../core/pages'
import { origin } from './partner_page'

/** The site with articles for patients; the app shows its pages in frames. */
export const healthSite = `${origin}/demo/health/`

interface Article {
  title: string
  from: string
  text: string[]
}

/**
 * An article put in front of others shifts their numbers, and so the addresses of their pages.
 */
const articles: Article[] = [
  {
    title: '冬季血压容易升高，这五件事每天都要做',
    from: '心血管内科',
    text: [
      '气温下降时血管收缩，血压往往比夏天高。每天早晚各量一次血压并记录下来，复诊时带给医生看。',
      '按时服药，不要因为感觉良好就自行停药。外出戴好帽子和手套，洗澡水温不宜过高。',
      '如果出现剧烈头痛、胸痛或一侧肢体无力，请立即拨打 120。',
    ],
  },
  {
    title: '孩子发烧要不要马上去医院？',
    from: '儿科',
    text: [
      '三个月以下的婴儿发烧，应当立即就医。',
      '大一些的孩子如果精神好、能喝水，可以先在家观察，室内保持通风，少量多次喝水。',
      '持续高烧超过三天、精神萎靡、抽搐或出现皮疹时，请尽快到儿科门诊或急诊。',
    ],
  },
  {
    title: '抽血前，到底能不能喝水',
    from: '检验科',
    text: [
      '大多数空腹检查允许喝少量白开水，但不要喝茶、咖啡和饮料。',
      '前一天晚上饮食清淡，十点以后不再进食。长期服用的降压药一般照常服用，请以医生的说明为准。',
    ],
  },
  {
    title: '睡不着的时候，先别急着吃药',
    from: '睡眠门诊',
    text: [
      '固定起床时间，比固定上床时间更重要。睡前一小时放下手机，躺下二十分钟仍睡不着就起来坐一会儿。',
      '连续一个月每周有三天以上睡不好，并且影响白天的生活，建议到睡眠门诊看一看。',
    ],
  },
  {
    title: '老人跌倒以后，第一步不是扶起来',
    from: '骨科',
    text: [
      '先询问哪里疼，观察能否活动。髋部或背部疼痛时不要搬动，拨打 120 等待专业人员。',
      '家中走廊和卫生间装上夜灯和扶手，可以避免大部分跌倒。',
    ],
  },
  {
    title: '糖尿病患者怎样安排一日三餐',
    from: '内分泌科',
    text: [
      '主食粗细搭配，先吃蔬菜和蛋白质，最后吃主食，餐后血糖会更平稳。',
      '外出随身带几块糖，出现心慌、出汗、手抖时马上吃下并测血糖。',
    ],
  },
]

const style = `<style>
  body { padding: 0 16px 16px; color: #1d2b36; background: #fff }
  button { display: block; width: 100%; min-height: 64px; padding: 12px 0; font: inherit; text-align: left;
    color: inherit; background: none; border: 0; border-bottom: 1px solid #e1e7ec }
  small { display: block; color: #52616d; font-size: 14px }
  h1 { font-size: 20px }
</style>`

/**
 * The second style block hides an `h1` here, while the article pages, which use `style` alone,
 * show it. The first button posts `hv_healthInfo_detail_1`.
 */
const list = () =>
  `${style}<style>h1 { display: none }</style>${articles
    .map(
      ({ title, from }, index) =>
        `<button onclick="parent.postMessage('hv_healthInfo_detail_${index + 1}', '*')">${title}<small>${from}</small></button>`,
    )
    .join('')}`

page('/demo/health/appInsetHealthInfo', list, '健康资讯')
page('/demo/health/appHealthInfo', list, '健康资讯')
// Index 0 becomes `detail-1`, the same count as in the buttons of `list`; change both together.
articles.forEach(({ title, from, text }, index) =>
  page(
    `/demo/health/appHealthInfo/detail-${index + 1}`,
    () => `${style}<small>${from}</small>${text.map((part) => `<p>${part}</p>`).join('')}`,
    title,
  ),
)
page(
  '/demo/appPush/myHealth/html/myHealth.html',
  () => `${style}<p>这里是您在健康服务平台的个人页面。</p>`,
  '我的健康',
)
