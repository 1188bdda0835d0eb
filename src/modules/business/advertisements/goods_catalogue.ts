/*
 * Builds the catalogue of the outside shop once, when the module loads, and looks it up by
 * category key. Each item comes from a short line of name and price, while the shop and picture
 * addresses come from the deployment configuration.
 */
import { DeploymentConfig } from '@/app/DeploymentConfig'

export interface GoodsItem {
  name: string
  /** Address of its picture; empty: none. */
  photo: string
  /** Where the shop sells it. */
  url: string
  price: string
}
type GoodsCategory = keyof typeof goods

/**
 * If one of these is empty, the items' url or photo is empty too, instead of half an address.
 */
const { GOODS_SHOP, GOODS_PICTURES } = DeploymentConfig

/** "名称 价格", in yuan. */
const category = (id: string, list: string[]): GoodsItem[] =>
  list.map((line, index) => {
    // A name must not contain a space: "温和氨基酸洁面乳 45.5" gives the name and "45.5", shown as 45.5元.
    // The position counts as well, since the third skin item gets the picture skin3.jpg; a line
    // inserted earlier shifts the pictures after it.
    const [name, price] = line.split(' ')
    return {
      name,
      price: `${price}元`,
      url: GOODS_SHOP && `${GOODS_SHOP}${encodeURIComponent(name)}`,
      photo: GOODS_PICTURES && `${GOODS_PICTURES}${id}${index + 1}.jpg`,
    }
  })

/** What an outside shop sells. */
export const goods = {
  skinGoodsInfo: category('skin', ['保湿修护身体乳 68', '温和氨基酸洁面乳 45.5', '物理防晒霜 79']),
  mouthGoodsInfo: category('mouth', [
    '软毛护龈牙刷 12.9',
    '含氟防蛀牙膏 19.8',
    '便携冲牙器 199',
    '蜡质扁牙线 9.9',
    '儿童电动牙刷 89',
    '无酒精漱口水 32',
    '牙缝刷套装 15',
    '假牙清洁片 26.5',
  ]),
  boneGoodsInfo: category('bone', [
    '医用护腰带 128',
    '弹力护膝 59',
    '护腕 25',
    '颈椎牵引枕 168',
    '碳酸钙维生素D片 39.8',
    '折叠助行器 136',
    '可调节拐杖 45',
    '远红外热敷袋 69',
  ]),
  inGoodsInfo: category('in', [
    '医用外科口罩 19.9',
    '家用雾化器 189',
    '上臂式电子血压计 199',
    '血糖仪套装 129',
    '电子体温计 25',
    '指夹式血氧仪 88',
    '分格药盒 12',
    '家用制氧机 1980',
    '低钠盐 9.9',
    '体脂秤 79',
  ]),
  chinaGoodsInfo: category('china', [
    '艾草足浴包 29.9',
    '陈皮茶 35',
    '枸杞 42',
    '刮痧板 18',
    '真空拔罐器 56',
    '艾灸盒 49',
    '中药香囊 15.8',
  ]),
}

/**
 * The order of the full list, which differs from the order of keys in `goods`. A new category has
 * to be added here too, or the full list leaves it out.
 */
const ALL: GoodsCategory[] = [
  'skinGoodsInfo',
  'inGoodsInfo',
  'boneGoodsInfo',
  'mouthGoodsInfo',
  'chinaGoodsInfo',
]
const isCategory = (key: string): key is GoodsCategory => Object.hasOwn(goods, key)

/** Those of a category; "allGoodsInfo": all of them. */
export function goodsOf(key: string) {
  if (key === 'allGoodsInfo') return ALL.flatMap((name) => goods[name])
  return isCategory(key) ? goods[key] : []
}
