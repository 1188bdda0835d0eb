import { bytesToHex, bytesToUtf8, hexToBytes, utf8ToBytes } from '@noble/ciphers/utils.js'
import { ecb } from '@noble/ciphers/aes.js'

// For values kept on the device: older installs must stay readable, so the padding is as it always was.

const cipher = () =>
  ecb(Uint8Array.from((import.meta.env.HV_CIPHER_KEY ?? '').split(','), Number), { disablePadding: true })

export function aesEncrypt(text: string) {
  const bytes = utf8ToBytes(text)
  const missing = (16 - (bytes.length % 16)) % 16
  const padded = new Uint8Array(bytes.length + missing).fill(missing)
  padded.set(bytes)
  return padded.length ? bytesToHex(cipher().encrypt(padded)) : ''
}

export function aesDecrypt(hex: string) {
  if (!hex) return ''
  const bytes = cipher().decrypt(hexToBytes(hex))
  const fill = bytes[bytes.length - 1]
  const isPadded = fill > 0 && fill < 16 && bytes.slice(-fill).every((byte) => byte === fill)
  return bytesToUtf8(isPadded ? bytes.slice(0, -fill) : bytes)
}
