import { DeploymentConfig } from '@/app/DeploymentConfig'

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

/** Where the device is; null when that is refused or cannot be found out. */
export function currentPoint() {
  return new Promise<Point | null>((resolve) => {
    if (!navigator.geolocation) return resolve(null)
    setTimeout(() => resolve(null), PATIENCE)
    navigator.geolocation.getCurrentPosition(
      ({ coords: { latitude, longitude } }) => resolve({ latitude, longitude }),
      () => resolve(null),
      { enableHighAccuracy: true, timeout: PATIENCE, maximumAge: 60000 },
    )
  })
}

/** Asks the web map service; null when there is none or it has no answer. */
async function ask<T>(what: string, params: Record<string, string | number>): Promise<Partial<T> | null> {
  if (!DeploymentConfig.MAP_SERVICE_URL) return null
  const stop = new AbortController()
  const timer = setTimeout(() => stop.abort(), PATIENCE)
  try {
    const query = new URLSearchParams(Object.entries(params).map(([name, value]) => [name, String(value)]))
    const reply = await fetch(`${DeploymentConfig.MAP_SERVICE_URL}${what}?${query}`, { signal: stop.signal })
    return await reply.json()
  } catch {
    return null
  } finally {
    clearTimeout(timer)
  }
}

/** The city and district of a point. */
export async function placeAt({ latitude, longitude }: Point): Promise<Place | null> {
  const place = await ask<Place>('place', { latitude, longitude })
  return place?.city ? { ...place, city: place.city, district: place.district ?? '' } : null
}

export async function currentPlace() {
  const point = await currentPoint()
  return point && placeAt(point)
}

export async function findRoute(mode: TravelMode, from: Point, to: Point): Promise<Route | null> {
  const text = ({ latitude, longitude }: Point) => `${latitude},${longitude}`
  const route = await ask<Route>('route', { mode, from: text(from), to: text(to) })
  return route?.line?.length ? { distance: 0, duration: 0, steps: [], ...route, line: route.line } : null
}

/** Places with that word in their name or kind, the nearest first. */
export async function findPlaces(word: string, { latitude, longitude }: Point, radius: number) {
  const found = await ask<{ places: FoundPlace[] }>('search', { word, latitude, longitude, radius })
  return found?.places ?? null
}
