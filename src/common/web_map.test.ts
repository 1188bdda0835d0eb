/*
 * Checks that positions change their coordinate system where they enter and leave the app: from
 * the browser, and to and from the map service. Geolocation and `fetch` are replaced, while the
 * conversion itself really runs. The tests write to the shared `DeploymentConfig`, which is put
 * back after each of them.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { currentPoint, findPlaces, type Point } from './web_map'

/** The same gate in Beijing, as each system writes it. */
const GATE = {
  WGS84: { latitude: 39.90734, longitude: 116.39127 },
  GCJ02: { latitude: 39.90874, longitude: 116.39751 },
  BD09: { latitude: 39.91508, longitude: 116.40389 },
}
/**
 * Four digits allow a difference below 0.00005 degrees, some five metres of latitude: converted
 * positions do not match to the last decimal.
 */
const near = ({ latitude, longitude }: Point) => ({
  latitude: expect.closeTo(latitude, 4),
  longitude: expect.closeTo(longitude, 4),
})

/**
 * Copied before a test changes anything, as `web_map` reads the settings anew at each call.
 */
const settings = { ...DeploymentConfig }
afterEach(() => {
  Object.assign(DeploymentConfig, settings)
  vi.restoreAllMocks()
})

it.each(['BD09', 'GCJ02', 'WGS84'] as const)(
  'a browser finds the patient where a hospital in %s is',
  async (system) => {
    DeploymentConfig.COORDINATES = system
    const getCurrentPosition = (onPosition: PositionCallback) =>
      onPosition({ coords: GATE.WGS84 } as GeolocationPosition)
    vi.spyOn(navigator, 'geolocation', 'get').mockReturnValue({ getCurrentPosition } as Geolocation)
    expect(await currentPoint()).toEqual(near(GATE[system]))
  },
)

it('the map service is asked, and answers, in its own system', async () => {
  Object.assign(DeploymentConfig, {
    COORDINATES: 'BD09',
    MAP_SERVICE_COORDINATES: 'GCJ02',
    MAP_SERVICE_URL: '/map/',
  })
  const fetch = vi.spyOn(globalThis, 'fetch')
  // Makes a new response for each call, because a body can be read only once.
  fetch.mockImplementation(async () => Response.json({ places: [{ name: '医院', ...GATE.GCJ02 }] }))
  const [place] = (await findPlaces('医院', GATE.BD09, 1000))!
  // An app of the tests before may still ask for something else.
  const address = fetch.mock.calls.map(([asked]) => String(asked)).find((asked) => asked.startsWith('/map/'))
  const asked = new URL(address!, 'http://localhost').searchParams
  const point = { latitude: Number(asked.get('latitude')), longitude: Number(asked.get('longitude')) }
  expect([point, place]).toEqual([near(GATE.GCJ02), { name: '医院', ...near(GATE.BD09) }])
})
