import { expect, it } from 'vitest'
import { readJson } from './json'

const rows = [{ id: 1, items: [{ name: 'a' }] }]

it.each([
  ['as it is', rows],
  ['with gaps', [null, { id: 1, items: [null, { name: 'a' }] }]],
  ['as JSON text', JSON.stringify(rows)],
  ['as JSON text, with lists as text in it', JSON.stringify([null, { id: 1, items: '[{"name":"a"},null]' }])],
])('a list that is written %s is the same list', (_, data) => {
  expect(readJson(JSON.stringify({ data }))).toEqual({ data: rows })
})

it('what people wrote stays a text, and missing numbers and lists keep their place', () => {
  const record = {
    days: [null, [{ id: 1 }]],
    texts: ['[微笑]', '[1]', '[{', '{"a":1}', '[null hypothesis]'],
    values: [1, null, 3],
  }
  expect(readJson(JSON.stringify(record))).toEqual(record)
})

it('a list goes back as the text that it was, with what was changed in it; in another record it is a list', () => {
  const record = readJson('{"rows":"[{\\"stars\\":0}]"}') as { rows: { stars: number }[] }
  record.rows[0].stars = 5
  expect(JSON.stringify(record)).toBe('{"rows":"[{\\"stars\\":5}]"}')
  expect(JSON.stringify({ items: record.rows })).toBe('{"items":[{"stars":5}]}')
})
