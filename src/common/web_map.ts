import gcoord from 'gcoord'
import { type CoordinateSystem, DeploymentConfig } from '@/app/DeploymentConfig'

/** Nobody waits longer for a position, or for an answer to the question whether it may be read. */
const PATIENCE = 15000

export interface Point {
  latitude: number
  longitude: number
}

export interface Place {
  province?: string
  city: string
  district: string
  /** Street and house. */
  address?: string
}

/** What a map shows at a point. */
export interface MapPoint {
  id: string
  name: string
  position: Point
}

export type TravelMode = 'transit' | 'walking' | 'driving'

export interface Route {
  /** Metres. */
  distance: number
  /** Seconds. */
  duration: number
  steps: string[]
  line: Point[]
}

export interface FoundPlace extends Point {
  name: string
  address: string
}

/** The point of a record that has one; coordinates come as numbers or texts. */
export function pointOf(latitude: unknown, longitude: unknown): Point | null {
  const point = { latitude: Number(latitude), longitude: Number(longitude) }
  return point.latitude && point.longitude ? point : null
}

function convert<P extends Point>(point: P, from: CoordinateSystem, to: CoordinateSystem): P {
  const place: [number, number] = [point.longitude, point.latitude]
  const [longitude, latitude] = gcoord.transform(place, gcoord[from], gcoord[to])
  return { ...point, latitude, longitude }
}
/** Everywhere else in the app positions are those of the platform's servers. */
const forService = (point: Point) =>
  convert(point, DeploymentConfig.COORDINATES, DeploymentConfig.MAP_SERVICE_COORDINATES)
const fromService = <P extends Point>(point: P) =>
  convert(point, DeploymentConfig.MAP_SERVICE_COORDINATES, DeploymentConfig.COORDINATES)
export const onTiles = (point: Point) =>
  convert(point, DeploymentConfig.COORDINATES, DeploymentConfig.MAP_TILES_COORDINATES)

/** Where the device is; null when that is refused or cannot be found out. */
export function currentPoint() {
  return new Promise<Point | null>((resolve) => {
    if (!navigator.geolocation) return resolve(null)
    setTimeout(() => resolve(null), PATIENCE)
    navigator.geolocation.getCurrentPosition(
      ({ coords: { latitude, longitude } }) =>
        resolve(convert({ latitude, longitude }, 'WGS84', DeploymentConfig.COORDINATES)),
      () => resolve(null),
      { enableHighAccuracy: true, timeout: PATIENCE, maximumAge: 60000 },
    )
  })
}

/** Asks the web map service; null when there is none or it has no answer that can be read. */
async function ask<T, R>(
  what: string,
  params: Record<string, string | number>,
  read: (reply: T) => R,
): Promise<R | null> {
  if (!DeploymentConfig.MAP_SERVICE_URL) return null
  const stop = new AbortController()
  const timer = setTimeout(() => stop.abort(), PATIENCE)
  try {
    const query = new URLSearchParams(Object.entries(params).map(([name, value]) => [name, String(value)]))
    const reply = await fetch(`${DeploymentConfig.MAP_SERVICE_URL}${what}?${query}`, { signal: stop.signal })
    return read(await reply.json())
  } catch {
    return null
  } finally {
    clearTimeout(timer)
  }
}

/** The city and district of a point. */
export function placeAt(point: Point): Promise<Place | null> {
  const { latitude, longitude } = forService(point)
  return ask('place', { latitude, longitude }, ({ city, district, ...place }: Partial<Place>) =>
    city ? { ...place, city, district: district ?? '' } : null,
  )
}

export async function currentPlace() {
  const point = await currentPoint()
  return point && placeAt(point)
}

export function findRoute(mode: TravelMode, from: Point, to: Point): Promise<Route | null> {
  const text = (point: Point) => {
    const { latitude, longitude } = forService(point)
    return `${latitude},${longitude}`
  }
  return ask('route', { mode, from: text(from), to: text(to) }, ({ line, ...route }: Partial<Route>) =>
    line?.length ? { distance: 0, duration: 0, steps: [], ...route, line: line.map(fromService) } : null,
  )
}

/** Places with that word in their name or kind, the nearest first. */
export function findPlaces(word: string, point: Point, radius: number) {
  const { latitude, longitude } = forService(point)
  const params = { word, latitude, longitude, radius }
  return ask('search', params, ({ places }: { places?: FoundPlace[] }) => places?.map(fromService) ?? null)
}
