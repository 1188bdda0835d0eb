/*
 * Serves a price board of drugs and services from two lists that are built once on loading.
 * QUERY_TYPE chooses the list through itemsOf, and pageOf cuts out the page that was asked for.
 * The search takes a part of the name or of its pinyin initials.
 */
import { pinyin } from 'pinyin-pro'
import { operation } from '../core/operations'
import { openHospital } from './hospitals'

const PRICES = 'priceBoard/action/PriceBoardActionC.jspx'

interface Item {
  ITEM_NAME: string
  NAME_LIST: object[]
}
const makers = ['青屿制药有限公司', '北麓生物医药股份有限公司']
/**
 * Eight names in three forms make 24 items. Items at odd positions skip the first maker, and maker
 * counts from 0 in what is left: item 0 costs 8.60 and 14.60 from the two makers, item 1 only 9.95
 * from the second.
 */
const drugs: Item[] = [
  '阿莫西林',
  '布洛芬',
  '二甲双胍',
  '氨氯地平',
  '奥美拉唑',
  '头孢呋辛',
  '氯雷他定',
  '蒙脱石',
]
  .flatMap((name) => ['片', '胶囊', '颗粒'].map((form) => name + form))
  .map((ITEM_NAME, index) => ({
    ITEM_NAME,
    NAME_LIST: makers.slice(index % 2).map((PRODUCER, maker) => ({
      ITEM_SPEC: `${(maker + 1) * 12}${ITEM_NAME.slice(-1) === '粒' ? '袋' : '粒'}/盒`,
      ITEM_MEASURE_UNIT: maker ? null : '盒',
      ITEM_PRICE: (8.6 + index * 1.35 + maker * 6).toFixed(2),
      PRODUCER,
    })),
  }))
const services: Item[] = [
  '普通门诊诊查费',
  '专家门诊诊查费',
  '血常规五分类',
  '尿常规',
  '肝功能十项',
  '胸部CT平扫',
  '腹部彩色多普勒超声检查（肝胆胰脾双肾输尿管膀胱）',
  '心电图',
  '静脉输液',
].map((ITEM_NAME, index) => ({
  ITEM_NAME,
  NAME_LIST: [{ ITEM_MEASURE_UNIT: '次', ITEM_PRICE: 10 + index * 15 }],
}))

/**
 * Anything but '1', a missing kind too, means drugs.
 */
const itemsOf = (kind?: string) => (kind === '1' ? services : drugs)
const initials = (name: string) =>
  pinyin(name, { pattern: 'first', toneType: 'none', type: 'array' }).join('')
const pageOf = <T>(rows: T[], { PAGE, COUNT }: Record<string, string | undefined>) =>
  rows.slice((Number(PAGE) - 1) * Number(COUNT), Number(PAGE) * Number(COUNT))
/** This one has no list of what is often asked for. */
const SEARCH_ONLY = '2301'

operation(PRICES, 'queryPriceBoardParams', ({ params }) => ({
  IS_QUERY_LIST: openHospital(params.hospitalID).row.HOSPITAL_ID === SEARCH_ONLY ? 0 : 1,
}))
operation(PRICES, 'queryPriceBoardInfo', ({ params }) => {
  // Lower case, to fit the initials: blf finds 布洛芬. An empty word matches every item.
  const words = (params.KEY_WARDS ?? '').toLowerCase()
  const found = itemsOf(params.QUERY_TYPE).filter(
    ({ ITEM_NAME }) => ITEM_NAME.toLowerCase().includes(words) || initials(ITEM_NAME).includes(words),
  )
  return pageOf(found, params)
})
// Takes just the first offer of each item and flattens it into the row.
operation(PRICES, 'queryHotInfoDetails', ({ params }) =>
  pageOf(
    itemsOf(params.QUERY_TYPE).map(({ ITEM_NAME, NAME_LIST }) => ({ ITEM_NAME, ...NAME_LIST[0] })),
    params,
  ),
)
operation(PRICES, 'queryHotInfo', ({ params }) => ({
  rows: itemsOf(params.QUERY_TYPE)
    .filter((_, index) => index % 3 === 0)
    .map(({ ITEM_NAME }) => ({ INFO_NAME: ITEM_NAME })),
}))
operation(PRICES, 'saveSearchHotInfo', () => null)
