/*
 * Serves a shop campaign for one hospital: a picture that advertises it, then the campaign page
 * with banners and groups of products. The BUSINESS_ID sent with the picture is what the page
 * request has to bring back. A separate request records who asked for help with costs, in a set
 * that lives in the store.
 */
import { operation, Refusal, store } from '../core/operations'
import { partnerPage } from '../world/partner_page'
import { font, offer, picture, slide } from '../world/pictures'

const MARKETING = 'precisionMarketing/action/PrecisionMarketingActionC.jspx'

operation(MARKETING, 'queryPMPicture', ({ params }) => {
  const isShown = params.hospitalID === '2101'
  // What floats over a screen is round, the others are as wide as the screen.
  const isWide = params.PIC_TYPE !== '2'
  // BUSINESS_ID has to stay equal to the one that queryPMbyType accepts, or the picture leads to a
  // refusal.
  const PICTURE = {
    PICTURE: isWide ? slide('家庭药箱', '常备常安，按需搭配', 'dawn') : offer('家庭药箱', 'dawn'),
    BUSINESS_ID: '31',
    COMMODITY_MODE: 1,
    TITLE: '家庭药箱 按需搭配',
  }
  // Any other hospital gets IS_OPEN 0 and no picture at all.
  return isShown ? { IS_OPEN: 1, PICTURE } : { IS_OPEN: 0 }
})

/** Twice as wide as high. */
const banner = (headline: string, line: string, colour: string) =>
  picture(
    750,
    375,
    `<path fill="${colour}" d="M0 0h750v375H0z"/><circle cx="590" cy="180" r="104" fill="#fff" opacity=".6"/>
<path fill="#0e5a66" opacity=".8" d="M572 120h36v42h42v36h-42v42h-36v-42h-42v-36h42z"/>
<g ${font} fill="#0e5a66"><text x="56" y="176" font-size="48" font-weight="700">${headline}</text>
<text x="58" y="228" font-size="28">${line}</text></g>`,
  )

type Product = [name: string, price: string, theme: Parameters<typeof offer>[1]]
/**
 * The ID joins the length of the name and the price: 蒙脱石散 at 16 becomes P416. Two products alike
 * in both would share an ID.
 */
const shelf = (products: Product[]) =>
  products.map(([NAME, PRICE, theme]) => ({
    ID: `P${NAME.length}${PRICE}`,
    NAME,
    PRICE: `${PRICE}元`,
    PICTURE: offer(NAME.slice(0, 4), theme),
    GOTO_URL: partnerPage(NAME),
  }))
/**
 * The order here is the order of the tabs and of their goods. The names are joined with commas, so
 * none may contain one. A group without products is still sent, with an empty list.
 */
const groups: Record<string, Product[]> = {
  常备药品: [
    ['布洛芬缓释胶囊', '18.5', 'dawn'],
    ['蒙脱石散', '16', 'tea'],
    ['创可贴', '6.9', 'sea'],
  ],
  测量仪器: [
    ['电子血压计', '199', 'sea'],
    ['电子体温计', '25', 'leaf'],
  ],
  换季护理: [],
}

operation(MARKETING, 'queryPMbyType', ({ params }) => {
  if (params.BUSINESS_ID !== '31') throw new Refusal('活动已结束')
  return {
    COLUMN_NUM: 2,
    COMMODITY_MODE: 1,
    GRUOP_TAG: 1,
    GRUOP_TAG_NAME: Object.keys(groups).join(','),
    BANNER_PICTURE: [
      {
        ID: '1',
        PICTURE: banner('家庭药箱', '常备常安，按需搭配', '#ffe3cc'),
        PIC_GOTO_URL: partnerPage('家庭药箱'),
        TITLE: '家庭药箱',
      },
      { ID: '2', PICTURE: banner('量一量更放心', '血压、体温、血氧', '#d3ecce'), TITLE: '量一量更放心' },
    ],
    FIXED_PICTURE: [],
    TRADES_TAG_BILL: Object.entries(groups).map(([TAG_NAME, products]) => ({
      TAG_NAME,
      TAG_GOODS: shelf(products),
    })),
  }
})

/** Who has asked for help with the cost of a treatment. */
const helped = store(() => new Set<string>())
operation('advertisement/action/AdvappActionC.jspx', 'registCrowdInfo', ({ params }) => {
  const { patient_name, phone_number = '' } = params
  // Checked first, so that an incomplete entry is not remembered.
  if (!patient_name || !phone_number) throw new Refusal('信息不完整')
  // Asked before the number is added, otherwise the first entry would already count as known. The
  // phone number alone decides: a second name under it also gets type 2.
  const isKnown = helped.value.has(phone_number)
  helped.value.add(phone_number)
  return { type: isKnown ? '2' : '1' }
})
