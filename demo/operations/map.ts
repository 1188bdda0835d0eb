import { operation, reply } from '../core/operations'

/** Latitude and longitude of places that the demo's map knows. */
const known: [latitude: number, longitude: number, city: string, district: string][] = [
  [39.92, 116.44, '北京市', '朝阳区'],
  [30.26, 120.13, '杭州市', '西湖区'],
  [29.87, 121.55, '宁波市', '海曙区'],
  [28.01, 120.65, '温州市', '鹿城区'],
  [30.66, 104.08, '成都市', '锦江区'],
  [43.79, 87.6, '乌鲁木齐市', '天山区'],
  [34.27, 108.08, '咸阳市', '杨陵区'],
]

/** The web map service: the nearest place it knows. */
operation('map/place', '', ({ params }) => {
  const distance = ([latitude, longitude]: (typeof known)[number]) =>
    Math.hypot(latitude - Number(params.latitude), longitude - Number(params.longitude))
  const [, , city, district] = known.reduce((best, place) =>
    distance(place) < distance(best) ? place : best,
  )
  return reply({ city, district })
})
