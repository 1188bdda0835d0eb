/** A slice through a head that never was, as grey picture in base64: the app shows it like a photo of an exam. */
const SIZE = 240

interface Ellipse {
  x: number
  y: number
  a: number
  b: number
  tilt: number
  light: number
}
/**
 * Light adds up where ellipses overlap: the outer ring has 12 + 220 = 232, and the area inside the
 * second ellipse drops by 130 to 102.
 */
const shapes: Ellipse[] = [
  { x: 0, y: 0, a: 0.69, b: 0.92, tilt: 0, light: 220 },
  { x: 0, y: -0.02, a: 0.64, b: 0.86, tilt: 0, light: -130 },
  { x: 0.2, y: 0, a: 0.1, b: 0.32, tilt: -18, light: -50 },
  { x: -0.2, y: 0, a: 0.13, b: 0.38, tilt: 18, light: -50 },
  { x: 0, y: 0.4, a: 0.2, b: 0.24, tilt: 0, light: 25 },
  { x: 0, y: -0.55, a: 0.06, b: 0.05, tilt: 0, light: 45 },
]

function lightAt(x: number, y: number, shift: number) {
  let light = 12
  for (const shape of shapes) {
    const angle = (shape.tilt * Math.PI) / 180
    // Only the ellipse with light 25 moves with the slice. The value serves as its identifier, so
    // no other shape may use it.
    const [dx, dy] = [x - shape.x, y - shape.y - (shape.light === 25 ? shift : 0)]
    const along = dx * Math.cos(angle) + dy * Math.sin(angle)
    const across = dy * Math.cos(angle) - dx * Math.sin(angle)
    if ((along / shape.a) ** 2 + (across / shape.b) ** 2 <= 1) light += shape.light
  }
  // Adds a fixed grain of less than 5 either way, then clamps, since a byte would wrap around.
  return Math.max(0, Math.min(255, light + ((x * 7919 + y * 104729) % 5)))
}

/**
 * Writes an 8-bit BMP: 54 bytes of headers, a grey palette, then pixels. Rows must fill multiples
 * of four bytes; 240 does, so none needs padding.
 */
export function scan(slice: number) {
  const colours = 256 * 4
  const start = 54 + colours
  const file = Buffer.alloc(start + SIZE * SIZE)
  file.write('BM')
  file.writeUInt32LE(file.length, 2)
  file.writeUInt32LE(start, 10)
  file.writeUInt32LE(40, 14)
  file.writeInt32LE(SIZE, 18)
  file.writeInt32LE(SIZE, 22)
  file.writeUInt16LE(1, 26)
  file.writeUInt16LE(8, 28)
  for (let grey = 0; grey < 256; grey++) file.fill(grey, 54 + grey * 4, 57 + grey * 4)
  for (let row = 0; row < SIZE; row++)
    for (let column = 0; column < SIZE; column++)
      file[start + row * SIZE + column] = lightAt((column / SIZE) * 2 - 1, 1 - (row / SIZE) * 2, slice * 0.12)
  return file.toString('base64')
}
