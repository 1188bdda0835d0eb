/*
 * Keeps the delivery addresses of the demo accounts and tells where medicine can be delivered.
 * Handlers look addresses up through ownOf and ownAddress, which see only those stored under the
 * caller's USER_ID. The delivery range comes from a fixed table keyed by the province code of the
 * hospital; isDelivered tests an address against it, and getDistributionRange lists it.
 */
import { areaList } from '@vant/area-data'
import { type Call, operation, Refusal, reply, store } from '../core/operations'
import { accountByPhone, ownAccount } from '../world/accounts'
import { hospitalOf } from '../world/hospitals'

interface Address {
  ADDRESS_ID: string
  USER_ID: string
  PHONE_NUMBER: string
  CURRENT_ADDRESS: 0 | 1
  [field: string]: unknown
}

const ADDRESSES = 'receiveAddress/action/userReceiveAddressActionC.jspx'
const MOST = 10

let last = 0
const beijing = { PROVINCE: '北京市', PROVINCE_CODE: '110000', CITY: '北京市', CITY_CODE: '110100' }
function first(): Address[] {
  // The records below use A1 to A3, so counting resumes at 3 whenever this list is built, and the
  // next address added becomes A4.
  last = 3
  // Both numbers must belong to existing demo accounts, or building the list throws.
  const { USER_ID } = accountByPhone('13800138000')!.record
  const asker = accountByPhone('13800138030')!.record.USER_ID
  return [
    {
      ...{
        ADDRESS_ID: 'A3',
        USER_ID: asker,
        NAME: '何佳宁',
        PHONE_NUMBER: '13800138030',
        CURRENT_ADDRESS: 1,
      },
      ...{ ...beijing, COUNTY: '西城区', COUNTY_CODE: '110102', ADDRESS: '北京市-北京市-西城区' },
      DETIL_ADDRESS: '广安胡同21号',
    },
    {
      ...{ ADDRESS_ID: 'A1', USER_ID, NAME: '陈思远', PHONE_NUMBER: '13800138000', CURRENT_ADDRESS: 1 },
      ...{ ...beijing, COUNTY: '朝阳区', COUNTY_CODE: '110105', ADDRESS: '北京市-北京市-朝阳区' },
      DETIL_ADDRESS: '澄湖东路12号院3号楼602室',
    },
    {
      ...{ ADDRESS_ID: 'A2', USER_ID, NAME: '李桂兰', PHONE_NUMBER: '13800138005', CURRENT_ADDRESS: 0 },
      ...{ ...beijing, COUNTY: '海淀区', COUNTY_CODE: '110108', ADDRESS: '北京市-北京市-海淀区' },
      DETIL_ADDRESS: '学院南路8号5单元101室',
    },
  ]
}
const addresses = store(first)

/**
 * The array is new but its objects are the stored ones. Changing a field therefore changes the
 * store, while adding or removing has to be done on addresses.value.
 */
const ownOf = (call: Call) => {
  const { USER_ID } = ownAccount(call).record
  return addresses.value.filter((one) => one.USER_ID === USER_ID)
}
/**
 * Somebody else's address is refused just like a deleted one. The id can be passed in when it
 * comes from the address model and not from the parameters.
 */
export function ownAddress(call: Call, id = call.params.ADDRESS_ID) {
  const found = ownOf(call).find(({ ADDRESS_ID }) => ADDRESS_ID === id)
  if (!found) throw new Refusal('该地址已不存在')
  return found
}
/** Without dashes; a city that is a province of its own is named once. */
export const writtenAddress = ({ ADDRESS, DETIL_ADDRESS }: Address) =>
  [...new Set(String(ADDRESS).split('-')), DETIL_ADDRESS].join('')
/**
 * Undefined when no address is marked, for instance after the current one was deleted, since
 * deleting chooses no successor.
 */
export const currentAddress = (call: Call) => ownOf(call).find(({ CURRENT_ADDRESS }) => CURRENT_ADDRESS === 1)
/**
 * Compares by identity, so chosen must be the stored object; a copy would leave the user with no
 * current address.
 */
function useAddress(call: Call, chosen: Address) {
  for (const one of ownOf(call)) one.CURRENT_ADDRESS = one === chosen ? 1 : 0
}
function written({ params }: Call) {
  // A missing or empty model becomes an empty object and is then refused as incomplete, where
  // parsing an empty text would throw a syntax error.
  const model = JSON.parse(params.ADDRESS_MODEL || '{}') as Partial<Address>
  if (!model.NAME || !model.PROVINCE_CODE || !model.DETIL_ADDRESS || !model.PHONE_NUMBER)
    throw new Refusal('请填写完整的收货地址')
  return model
}

operation(ADDRESSES, 'queryUserReceiveAddressList', ownOf)
operation(ADDRESSES, 'queryAddressInfoById', (call) => ownAddress(call))
operation(ADDRESSES, 'deleteUserReceiveAddress', (call) => {
  const gone = ownAddress(call)
  addresses.value = addresses.value.filter((one) => one !== gone)
  return reply({ message: '删除成功！' })
})
operation(ADDRESSES, 'changeUserCurrentReceiveAddress', (call) => useAddress(call, ownAddress(call)))
operation(ADDRESSES, 'addUserReceiveAddress', (call) => {
  const { USER_ID } = ownAccount(call).record
  if (ownOf(call).length >= MOST) throw new Refusal(`最多可以保存${MOST}个收货地址`)
  // The order matters: the model may override the default mark, but USER_ID and ADDRESS_ID come
  // after it, so a request can't choose its owner or id.
  const added = { CURRENT_ADDRESS: 0, ...written(call), USER_ID, ADDRESS_ID: `A${++last}` } as Address
  addresses.value.push(added)
  if (added.CURRENT_ADDRESS) useAddress(call, added)
  return reply({ message: '添加成功！' })
})
operation(ADDRESSES, 'updateUserReceiveAddress', (call) => {
  const { ADDRESS_ID, ...changes } = written(call)
  Object.assign(ownAddress(call, ADDRESS_ID), changes)
  return reply({ message: '修改成功！' })
})

/** Where medicine is delivered to; not every hospital does. */
const delivery: Partial<Record<string, [province: string, cities: Record<string, string[]>]>> = {
  110000: ['北京市', { 北京市: ['东城区', '西城区', '朝阳区', '海淀区'] }],
  330000: [
    '浙江省',
    { 杭州市: ['上城区', '拱墅区', '西湖区', '滨江区'], 宁波市: ['海曙区', '江北区', '鄞州区'] },
  ],
}
/**
 * The first two digits of a code name its province: 330000 keeps codes that begin with 33. Names
 * alone are not enough, as 江北区 exists in Ningbo and in Chongqing.
 */
const codesOf = (list: Record<string, string>, province: string, names: string[]) =>
  Object.keys(list).filter((code) => code.startsWith(province.slice(0, 2)) && names.includes(list[code]))

/**
 * The address must lie in the hospital's own province and its county must be listed there by name.
 * An unknown hospital finds no cities, so the answer is false.
 */
export const isDelivered = (hospitalId: string | undefined, { PROVINCE_CODE, COUNTY }: Address) => {
  const code = hospitalOf(hospitalId)?.row.PROVINCE_CODE ?? ''
  const cities = delivery[code]?.[1] ?? {}
  return PROVINCE_CODE === code && Object.values(cities).flat().includes(String(COUNTY))
}

/** Names to read, or for a form the codes to choose from. */
operation(ADDRESSES, 'getDistributionRange', ({ params }) => {
  const code = hospitalOf(params.HOSPITAL_ID)?.row.PROVINCE_CODE ?? ''
  const [PROVINCE, cities] = delivery[code] ?? []
  // Without a delivery range each kind of caller gets its own empty form: an object for codes, a
  // list for names.
  if (!cities) return params.ROUTER ? {} : []
  if (params.ROUTER)
    return {
      PROVINCE: [code],
      CITY: codesOf(areaList.city_list, code, Object.keys(cities)),
      COUNTY: codesOf(areaList.county_list, code, Object.values(cities).flat()),
    }
  const CITY_LIST = Object.entries(cities).map(([CITY, counties]) => ({
    CITY,
    COUNTY_LIST: counties.map((COUNTY) => ({ COUNTY })),
  }))
  return [{ PROVINCE, CITY_LIST }]
})
