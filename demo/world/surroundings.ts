import { hospitalOf } from './hospitals'

export interface Point {
  latitude: number
  longitude: number
}

/** Where hospitals and clinics stand; the map does not know them all. */
const points: Record<string, [latitude: number, longitude: number]> = {
  '2101': [39.9275, 116.4571],
  '2102': [39.9701, 116.3052],
  '2191': [39.9196, 116.4302],
  '2192': [39.9343, 116.4449],
  '2193': [39.9082, 116.4488],
  '2201': [30.2508, 120.1622],
  '2202': [30.3197, 120.1543],
  '2203': [30.2705, 120.1391],
  '2291': [30.2644, 120.1518],
  '2292': [30.2811, 120.1207],
  '2301': [29.8691, 121.5412],
  '2401': [28.0053, 120.6611],
  '2501': [43.8012, 87.6135],
  '2601': [30.6573, 104.0961],
}

export function pointOfHospital(id?: string): Point | null {
  const [latitude, longitude] = points[id ?? ''] ?? []
  return longitude ? { latitude, longitude } : null
}

const radians = (degrees: number) => (degrees * Math.PI) / 180

/** Metres, as near as a city needs it. */
export function distanceOf(from: Point, to: Point) {
  const north = radians(to.latitude - from.latitude)
  const east = radians(to.longitude - from.longitude) * Math.cos(radians(from.latitude))
  return Math.round(Math.hypot(north, east) * 6371000)
}

/** Every hospital that the map knows, the nearest first. */
export const hospitalsFrom = (from: Point) =>
  Object.keys(points)
    .map((id) => {
      const point = pointOfHospital(id)!
      return { id, point, row: hospitalOf(id)!.row, distance: distanceOf(from, point) }
    })
    .sort((a, b) => a.distance - b.distance)
