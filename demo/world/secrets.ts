import { createHash } from 'node:crypto'
import { Refusal } from '../core/operations'

/** The key pair of the demo hospital. It guards nothing: the public half stands in `.env`. */
const modulus = BigInt(
  '0xaf48c7aa55b651af0914296c8dd491a66e8bccf6a1977339ad6f8bb23200d40db58f3cdd95b60fc42567b46bd65485888db68145d671ce2189e08c026b35906f',
)
const privateExponent = BigInt(
  '0x71ef45d1834b32072b488eb07ff467041ea10286617cd729eb8130f5902917ac090064eb58d8f1293426f949452723948156277c41d37172e060fbab06befad1',
)

function readBlock(block: string) {
  let result = 1n
  let square = BigInt(`0x${block}`)
  for (let rest = privateExponent; rest; rest >>= 1n) {
    if (rest & 1n) result = (result * square) % modulus
    square = (square * square) % modulus
  }
  const hex = result.toString(16)
  return Buffer.from(hex.length % 2 ? `0${hex}` : hex, 'hex')
}

/** Reads what the app encrypted for its server; empty when it was not encrypted with the right key. */
export function decrypt(cipher = '') {
  if (!/^([0-9a-f]{128})+$/i.test(cipher)) return ''
  return Buffer.concat((cipher.match(/.{128}/g) ?? []).map(readBlock)).toString()
}

const SIGNING_WORD = 'demo'
const PERIOD = 1_000_000

/** Requests about somebody who is not logged in yet are signed; a signature holds for a good quarter of an hour. */
export function checkSignature(name: string, value = '', key?: string) {
  const now = Math.floor(Date.now() / PERIOD)
  const isSigned = [now, now - 1].some((time) => {
    const text = `${name}=${value}&timestamp=${time}&key=${SIGNING_WORD}`
    return createHash('md5').update(text).digest('hex') === key
  })
  if (!isSigned) throw new Refusal('请求签名无效')
}
