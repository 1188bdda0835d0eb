/*
 * Draws the plan of a hospital area as one SVG picture, put together from strings. campus lays out
 * ground, ways, ponds and trees, then has each building drawn; a building shares its rooms between
 * two rows, and each room places its door and its label. All of them use the same 300 by 300
 * coordinates, with y growing downwards, so "above" means a smaller y. The labels give the middle
 * of a text as x and rely on the group in campus to centre them.
 */
import { font, picture } from './pictures'

/** What lies around the buildings. */
export interface Ground {
  /** Where the gate is on the lower edge, and its name. */
  gate: [number, string]
  /** Centre, width and height. */
  ponds: [number, number, number, number][]
}

interface Drawn {
  name: string
  /**
   * The left, top, right and bottom edges, not a width and height as with ponds.
   */
  at: [number, number, number, number]
  /**
   * Room names by floor. "1F" must be there, as it is the floor that gets drawn.
   */
  floors: Record<string, string[]>
}

/**
 * The ways, the trees and the gate's sign are written out for this size and don't follow a change
 * of it.
 */
const SIZE = 300
const CORRIDOR = 15
const tints = ['#fff', '#f3f8fd', '#fdf6ee', '#f2faf4']

const text = (x: number, y: number, size: number, words: string, more = '') =>
  `<text x="${x}" y="${y}" font-size="${size}" ${more}>${words}</text>`

/** A long name stands in two lines. */
function label(x: number, y: number, width: number, name: string) {
  // Size 6 at most, less if five letters would not fit. In a room 30 wide, four letters get 6 and
  // take 24 of the 28 allowed, so one line does; eight get 27 / 5 = 5.4, would take 43 and are
  // split into four and four.
  const size = Math.min(6, (width - 3) / Math.min(name.length, 5))
  if (name.length * size <= width - 2) return text(x, y + size / 3, size, name)
  // Rounded up, so with an odd number the first line has one letter more: seven become four and
  // three.
  const half = Math.ceil(name.length / 2)
  return text(x, y - 1, size, name.slice(0, half)) + text(x, y + size, size, name.slice(half))
}

/** A room on one side of the corridor, its door open towards that. */
function room(x: number, y: number, width: number, height: number, name: string, isAbove: boolean) {
  // The wall towards the corridor is the lower edge of a room above it and the upper edge of one
  // below. `turn` makes the door swing into the room in both cases.
  const wall = isAbove ? y + height : y
  // The opening is 6 wide and ends 3 before the corner: a room from 100 to 130 has its door from
  // 121 to 127.
  const door = x + width - 9
  const turn = isAbove ? -1 : 1
  const tint = tints[name.length % tints.length]
  return `<path fill="${tint}" stroke="#6b7c89" stroke-width=".8" d="M${x} ${y}h${width}v${height}h${-width}z"/>
<path stroke="#eef1f4" stroke-width="1.4" d="M${door} ${wall}h6"/>
<path fill="none" stroke="#9aa8b3" stroke-width=".5" d="M${door} ${wall}v${6 * turn}a6 6 0 0 ${isAbove ? 1 : 0} 6 ${-6 * turn}"/>
${label(x + width / 2, y + height / 2 - 2 * turn, width, name)}`
}

/** Stairs at the left end of the corridor, a lift at the right one. */
const ends = (left: number, right: number, top: number) =>
  `<path stroke="#9aa8b3" stroke-width=".7" d="${[2, 4, 6, 8, 10]
    .map((step) => `M${left + step} ${top + 2}v${CORRIDOR - 4}`)
    .join('')}"/>
<path fill="#fff" stroke="#9aa8b3" stroke-width=".7" d="M${right - 12} ${top + 3}h9v9h-9zl9 9m0-9l-9 9"/>`

/** A building's ground floor: rooms on both sides of a corridor that bears its name. */
function building({ name, at: [left, top, right, bottom], floors }: Drawn) {
  // With an odd number the upper row gets one more: five rooms make three above and two below.
  // Each row fills the whole width, so the two below are wider.
  const rooms = floors['1F']
  const above = rooms.slice(0, Math.ceil(rooms.length / 2))
  // The corridor is taken off before halving. From 50 to 125 that leaves rooms 30 deep and a
  // corridor from 80 to 95.
  const height = (bottom - top - CORRIDOR) / 2
  const middle = top + height
  const row = (names: string[], y: number, isAbove: boolean) => {
    const width = (right - left) / names.length
    return names.map((one, at) => room(left + at * width, y, width, height, one, isAbove)).join('')
  }
  const centre = (left + right) / 2
  return `<path fill="#00000018" d="M${left + 2} ${top + 3}H${right + 3}V${bottom + 3}H${left + 2}z"/>
<path fill="#eef1f4" d="M${left} ${top}H${right}V${bottom}H${left}z"/>
${row(above, top, true)}${row(rooms.slice(above.length), middle + CORRIDOR, false)}
${ends(left, right, middle)}
${text(centre, middle + 11, 10, name, 'font-weight="700" fill="#0b4f7d"')}
<path fill="none" stroke="#3f5160" stroke-width="1.8" d="M${left} ${top}H${right}V${bottom}H${left}z"/>`
}

const tree = (x: number, y: number) =>
  `<circle cx="${x}" cy="${y}" r="5" fill="#a9cf9f"/><circle cx="${x - 1}" cy="${y - 1}" r="2.5" fill="#c0dfb7"/>`

/** An area of a hospital from above, its buildings cut open at the ground floor. */
export function campus({ buildings, gate: [gate, gateName], ponds }: Ground & { buildings: Drawn[] }) {
  // Keeps trees off the way from the gate, which is 12 wide, and 8 away from each building. The
  // ways across, at 164 and 274, need no test because no tree is tried at those heights.
  const isFree = (x: number, y: number) =>
    Math.abs(x - gate) > 14 &&
    buildings.every(
      ({ at: [left, top, right, bottom] }) => x < left - 8 || x > right + 8 || y < top - 8 || y > bottom + 8,
    )
  // Eleven places in each of three rows, two along the upper edge and one along the lower. With
  // the gate at 150, those at x 149 drop out.
  const trees = [9, 37, 65, 93, 121, 149, 177, 205, 233, 261, 290]
    .flatMap((x) => [9, 34, 289].map((y): [number, number] => [x, y]))
    .filter(([x, y]) => isFree(x, y))
  // Later parts cover earlier ones, so the buildings come after ways, ponds and trees, and the
  // gate's sign after the way that it stands on.
  return picture(
    SIZE,
    SIZE,
    `<path fill="#e3f0dd" d="M0 0h300v300H0z"/>
<path fill="none" stroke="#f7f7f4" stroke-width="12" stroke-linejoin="round" d="M${gate} 300V60M4 274H296M4 164H296"/>
<path fill="none" stroke="#d5dad6" stroke-width=".8" stroke-dasharray="5 4" d="M${gate} 296V60M8 274H292M8 164H292"/>
${ponds.map(([x, y, width, height]) => `<ellipse cx="${x}" cy="${y}" rx="${width}" ry="${height}" fill="#b9dfee" stroke="#8fc5db" stroke-width="1.5"/>`).join('')}
${trees.map(([x, y]) => tree(x, y)).join('')}
<g ${font} fill="#2b3a45" text-anchor="middle">${buildings.map(building).join('')}
<rect x="${gate - 22}" y="283" width="44" height="14" rx="7" fill="#a65300"/>
${text(gate, 293.5, 9, gateName, 'font-weight="700" fill="#fff"')}
<path fill="#52616d" d="M20 56l5 14-5-3-5 3z"/>${text(20, 54, 8, '北', 'fill="#52616d"')}</g>`,
  )
}
