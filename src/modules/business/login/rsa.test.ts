/*
 * Checks rsaEncrypt by undoing it with the private exponent that belongs to the test modulus, and
 * checks that an empty key throws.
 */
import { expect, it } from 'vitest'
import { rsaEncrypt } from './rsa'

const exponent = '10001'
const modulus =
  'cd764394cc0b68bce12a2e9dec961135301c57dba6c6525b4c2e4c29f9bd45b894f949e6890a2245e5d1b7dc521eb9a4f4f98d8c7f604136e7a55d9386a4c061'
const secret =
  '9aef2f8f293f01404d5b0dc431000901dec1c0cef6385f2a518c280b0f345739bbc25a8b4a12f673119c029b48fbfad86b12e0d408e26fab0ab3abf198ba5241'

function decrypt(cipher: string) {
  const [d, n] = [BigInt(`0x${secret}`), BigInt(`0x${modulus}`)]
  // The modulus has 128 hexadecimal digits, so each block of 128 is one number.
  const numbers = (cipher.match(/.{128}/g) ?? []).map((block) => {
    let [result, square] = [1n, BigInt(`0x${block}`)]
    for (let rest = d; rest; rest >>= 1n) {
      if (rest & 1n) result = (result * square) % n
      square = (square * square) % n
    }
    // toString drops a leading zero, so an odd count of digits gets it back.
    const hex = result.toString(16)
    return hex.padStart(hex.length + (hex.length % 2), '0')
  })
  return Buffer.from(numbers.join(''), 'hex').toString()
}

// The last text has 240 bytes, which in pieces of 63 make four blocks.
it.each(['a', 'secret$$@@1700000000000', '密码'.repeat(40)])('the server reads %s back', (text) => {
  const cipher = rsaEncrypt(text, { exponent, modulus })
  expect(cipher).toMatch(/^([0-9a-f]{128})+$/)
  expect(decrypt(cipher)).toBe(text)
})

it('never sends a secret without a key', () => {
  expect(() => rsaEncrypt('secret', { exponent: '', modulus: '' })).toThrow()
})
