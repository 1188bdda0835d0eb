import { expect, test } from 'vitest'
import { VumoOverlayService, type Location, type Placement } from './VumoOverlayService'

test.each<[Location, Placement, number[]]>([
  ['right', {}, [310, 640, 0, 50]],
  ['left', { height: 400 }, [310, 400, 120, 0]],
  ['bottom', {}, [360, 320, 320, 0]],
  ['top', { width: 300 }, [300, 320, 0, 30]],
  ['center', { width: 200 }, [200, 320, 160, 80]],
  ['center', { width: '200', top: 0 }, [200, 320, 0, 80]],
])('an overlay at "%s" with %j lies at %j', (location, given, expected) => {
  const place = new VumoOverlayService().calcSizeAndPosition(location, given, { width: 360, height: 640 })
  expect([place.width, place.height, place.top, place.left]).toEqual(expected)
})
