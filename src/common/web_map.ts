import { DeploymentConfig } from '@/app/DeploymentConfig'

/** Nobody waits longer for a position, or for an answer to the question whether it may be read. */
const PATIENCE = 15000

export interface Point {
  latitude: number
  longitude: number
}

export interface Place {
  city: string
  district: string
}

/** Where the device is; null when that is refused or cannot be found out. */
export function currentPoint() {
  return new Promise<Point | null>((resolve) => {
    if (!navigator.geolocation) return resolve(null)
    setTimeout(() => resolve(null), PATIENCE)
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => resolve(coords),
      () => resolve(null),
      { enableHighAccuracy: true, timeout: PATIENCE, maximumAge: 60000 },
    )
  })
}

/** The city and district of a point, as the web map service names them. */
async function placeAt({ latitude, longitude }: Point): Promise<Place | null> {
  if (!DeploymentConfig.GEOCODER_URL) return null
  const stop = new AbortController()
  const timer = setTimeout(() => stop.abort(), PATIENCE)
  try {
    const query = `latitude=${latitude}&longitude=${longitude}`
    const reply = await fetch(`${DeploymentConfig.GEOCODER_URL}?${query}`, { signal: stop.signal })
    const place: Partial<Place> = await reply.json()
    return place.city ? { city: place.city, district: place.district ?? '' } : null
  } catch {
    return null
  } finally {
    clearTimeout(timer)
  }
}

export async function currentPlace() {
  const point = await currentPoint()
  return point && placeAt(point)
}
