import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js'

// Whole numbers as bytes, most significant first: the oldest web views served have no BigInt.

/** a + b below m, for a and b below m. */
function addBelow(m: Uint8Array, a: Uint8Array, b: Uint8Array) {
  const sum = new Uint8Array(m.length)
  let carry = 0
  for (let at = m.length - 1; at >= 0; at--) {
    carry += a[at] + b[at]
    sum[at] = carry
    carry >>= 8
  }
  const differing = sum.findIndex((byte, at) => byte !== m[at])
  if (!carry && differing >= 0 && sum[differing] < m[differing]) return sum
  let borrow = 0
  for (let at = m.length - 1; at >= 0; at--) {
    const rest = sum[at] - m[at] - borrow
    sum[at] = rest
    borrow = rest < 0 ? 1 : 0
  }
  return sum
}

const bitsOf = (bytes: Uint8Array) =>
  [...bytes].flatMap((byte) => [7, 6, 5, 4, 3, 2, 1, 0].map((bit) => (byte >> bit) & 1))

function multiplyBelow(m: Uint8Array, a: Uint8Array, b: Uint8Array) {
  let product: Uint8Array = new Uint8Array(m.length)
  for (const bit of bitsOf(b)) {
    product = addBelow(m, product, product)
    if (bit) product = addBelow(m, product, a)
  }
  return product
}

/** base to the power of `exponent`, below m. */
function power(m: Uint8Array, base: Uint8Array, exponent: Uint8Array) {
  const bits = bitsOf(exponent)
  let result = base
  for (const bit of bits.slice(bits.indexOf(1) + 1)) {
    result = multiplyBelow(m, result, result)
    if (bit) result = multiplyBelow(m, result, base)
  }
  return result
}

/**
 * How a text becomes numbers: its UTF-8 bytes, nothing added, in pieces one byte shorter than the modulus.
 * The server reads each number back the same way.
 */
function numbersOf(text: string, length: number) {
  const bytes = utf8ToBytes(text)
  return Array.from({ length: Math.ceil(bytes.length / (length - 1)) }, (_, at) => {
    const piece = bytes.slice(at * (length - 1), (at + 1) * (length - 1))
    const number = new Uint8Array(length)
    number.set(piece, length - piece.length)
    return number
  })
}

const bytesOf = (hex: string) => hexToBytes(hex.length % 2 ? `0${hex}` : hex)

/** The cipher text: for each number as many hexadecimal digits as the modulus has, one after the other. */
export function rsaEncrypt(text: string, key: { exponent: string; modulus: string }) {
  if (!key.exponent || !key.modulus) throw new Error('The public key of the server is not set')
  const modulus = bytesOf(key.modulus)
  const exponent = bytesOf(key.exponent)
  return numbersOf(text, modulus.length)
    .map((number) => bytesToHex(power(modulus, number, exponent)))
    .join('')
}
