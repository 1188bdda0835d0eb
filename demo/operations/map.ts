/*
 * Stands in for a map service: it names the place around a point, draws a route with written steps
 * and searches hospitals nearby. Everything is computed from the small tables here, the demo's
 * hospitals and distanceOf, with no outside call. Points arrive as text and become numbers first.
 */
import { operation, reply } from '../core/operations'
import { distanceOf, hospitalsFrom, type Point } from '../world/surroundings'

/** Places that the demo's map knows. */
const known: [latitude: number, longitude: number, province: string, city: string, district: string][] = [
  [39.92, 116.44, '北京市', '北京市', '朝阳区'],
  [30.26, 120.13, '浙江省', '杭州市', '西湖区'],
  [29.87, 121.55, '浙江省', '宁波市', '海曙区'],
  [28.01, 120.65, '浙江省', '温州市', '鹿城区'],
  [30.66, 104.08, '四川省', '成都市', '锦江区'],
  [43.79, 87.6, '新疆维吾尔自治区', '乌鲁木齐市', '天山区'],
  [34.27, 108.08, '陕西省', '咸阳市', '杨陵区'],
]

const pointAt = (latitude: unknown, longitude: unknown): Point => ({
  latitude: Number(latitude),
  longitude: Number(longitude),
})
const pointIn = (text = '') => pointAt(...(text.split(',') as [string, string]))

/** The nearest place that it knows. */
operation('map/place', '', ({ params }) => {
  const here = pointAt(params.latitude, params.longitude)
  const distance = ([latitude, longitude]: (typeof known)[number]) =>
    distanceOf(here, { latitude, longitude })
  // Without a start value the reduction begins with the first place, and a tie keeps the earlier
  // one. There is no greatest distance, so a point far from them all still gets a place.
  const [, , province, city, district] = known.reduce((best, place) =>
    distance(place) < distance(best) ? place : best,
  )
  return reply({ province, city, district, address: `${city}${district}云杉路12号` })
})

/** Metres a second, and how far one goes that way. */
const modes: Record<string, { speed: number; reach: number }> = {
  transit: { speed: 6, reach: 60000 },
  walking: { speed: 1.2, reach: 30000 },
  driving: { speed: 9, reach: 5000000 },
}

/**
 * 850 gives '850 米' and 1500 gives '1.5 公里'.
 */
const kilometres = (metres: number) => (metres < 1000 ? `${metres} 米` : `${(metres / 1000).toFixed(1)} 公里`)

/** Along the streets: first towards the north or south, then to the side, then the rest. */
operation('map/route', '', ({ params }) => {
  const [from, to] = [pointIn(params.from), pointIn(params.to)]
  const half = (from.latitude + to.latitude) / 2
  // Four points make two corners at the middle latitude: from 30,120 to 32,121 the line runs over
  // 31,120 and 31,121.
  const line = [from, { ...from, latitude: half }, { ...to, latitude: half }, to]
  // The slice shifts the points by one, so line[index] is the start of the leg that ends at point.
  const legs = line.slice(1).map((point, index) => distanceOf(line[index], point))
  const distance = legs.reduce((sum, leg) => sum + leg, 0)
  const mode = modes[params.mode ?? '']
  // An unknown mode or a way beyond its reach, such as 30 km on foot, is answered with an empty
  // line rather than a refusal.
  if (!mode || distance > mode.reach) return reply({ line: [] })

  const [first, second, last] = legs.map(kilometres)
  const north = to.latitude > from.latitude ? '北' : '南'
  const side = to.longitude > from.longitude ? '东' : '西'
  const steps =
    params.mode === 'transit'
      ? [`步行 ${first} 到云杉路站`, `乘坐 18 路公交车 ${second}，在医院东门站下车`, `步行 ${last} 到达`]
      : [`沿云杉路向${north}走 ${first}`, `转弯进入湖东路，向${side}走 ${second}`, `再走 ${last} 到达`]
  // The duration is in seconds: 1200 metres on foot take 1200 / 1.2 = 1000.
  return reply({ distance, duration: Math.round(distance / mode.speed), steps, line })
})

/** Hospitals that the app does not work with, by their distance in degrees from whoever asks. */
const others: [name: string, address: string, north: number, east: number][] = [
  ['柳荫街道医院', '柳荫街20号', 0.012, -0.016],
  ['城东妇幼保健医院', '城东大街101号', -0.021, 0.018],
]

operation('map/search', '', ({ params }) => {
  const here = pointAt(params.latitude, params.longitude)
  // The others are placed relative to the asker, so they turn up around whatever point is sent.
  const places = [
    ...hospitalsFrom(here).map(({ row: { HOSPITAL_NAME: name, MAILING_ADDRESS: address }, point }) => ({
      name,
      address,
      ...point,
    })),
    ...others.map(([name, address, north, east]) => ({
      name,
      address,
      latitude: here.latitude + north,
      longitude: here.longitude + east,
    })),
  ]
  const isNear = (place: Point) => distanceOf(here, place) < Number(params.radius)
  // A missing word matches every name, but a missing radius matches no place, since a comparison
  // with NaN is false.
  return reply({ places: places.filter((place) => isNear(place) && place.name.includes(params.word ?? '')) })
})
