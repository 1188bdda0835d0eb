import type { BodyRegion, Polygons } from './BODY_POSITION'

type Point = [x: number, y: number]

export function cornersOf(polygon = ''): Point[] {
  const numbers = polygon.split(',').map(Number)
  return Array.from({ length: Math.floor(numbers.length / 2) }, (_, at) => [
    numbers[2 * at],
    numbers[2 * at + 1],
  ])
}

/** The point lies within: a line to its right crosses the edge an odd number of times. */
export function contains(polygon: string | undefined, x: number, y: number) {
  const corners = cornersOf(polygon)
  const [xs, ys] = [0, 1].map((axis) => corners.map((corner) => corner[axis]))
  const isBetween = (value: number, all: number[]) => Math.min(...all) < value && value < Math.max(...all)
  if (corners.length < 3 || !isBetween(x, xs) || !isBetween(y, ys)) return false
  const crossed = corners.filter(([x2, y2], at) => {
    const [x1, y1] = corners.at(at - 1)!
    return y1 > y !== y2 > y && x < x1 + ((y - y1) / (y2 - y1)) * (x2 - x1)
  })
  return crossed.length % 2 === 1
}

export const regionAt = (polygons: Polygons, regions: BodyRegion[], x: number, y: number) =>
  regions.find(({ BODY_ID }) => contains(polygons[BODY_ID], x, y))

/** The symptoms of both eyes are the same. */
export const partOf = (regionName: string) => regionName.replace(/^[左右]/, '')
