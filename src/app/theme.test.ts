import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

const sheet = readFileSync('src/app/theme.css', 'utf8')
const colour = (name: string) => new RegExp(`--${name}: (#\\w{6});`).exec(sheet)![1]

function light(hex: string) {
  const [red, green, blue] = [1, 3, 5]
    .map((at) => parseInt(hex.slice(at, at + 2), 16) / 255)
    .map((part) => (part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4))
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}
function contrast(one: string, other: string) {
  const [bright, dark] = [light(one), light(other)].sort((a, b) => b - a)
  return (bright + 0.05) / (dark + 0.05)
}

const texts = ['text-color', 'text-color-2', 'text-color-3', 'primary-color', 'success-color']
  .concat('warning-color', 'danger-color', 'gray-6', 'gray-7')
  .map((name) => `van-${name}`)

test.each(texts)('%s can be read on cards, on the page and under a finger', (name) => {
  for (const ground of ['van-background-2', 'van-background', 'van-active-color', 'hv-primary-soft']) {
    expect(contrast(colour(name), colour(ground)), ground).toBeGreaterThanOrEqual(4.5)
  }
})
