/*
 * Checks how `PagedRows` and `findOnPages` move through pages when answers fail, come late or are
 * no list. The tests answer by hand through the callbacks that `listOfTwo` collects, except for
 * the search, whose pages answer at once.
 */
import { beforeEach, expect, test } from 'vitest'
import { startTestApp } from '@/app/testing'
import { findOnPages, PagedRows, type PageAnswer } from './PagedRows'

beforeEach(() => void startTestApp())

function listOfTwo() {
  const asked: { page: number; answer: PageAnswer<string> }[] = []
  // With a size of 2, two rows are a full page and more may follow; a single row ends the list.
  const list = new PagedRows<string>('everybody', (page, answer) => asked.push({ page, answer }), { size: 2 })
  return { list, asked }
}

test('a page that fails is asked for again, and the rows stay', () => {
  const { list, asked } = listOfTwo()
  list.load()
  asked[0].answer.rows(['a', 'b'])
  list.more()
  asked[1].answer.fail()
  expect(list).toMatchObject({ rows: ['a', 'b'], isLoading: false, problem: { state: 'failed' } })
  // `more` uses the `retry` of the failure, which asks for page 2 again. Then 'c' alone is less
  // than 2 rows, so the list is finished.
  list.more()
  expect(asked[2].page).toBe(2)
  asked[2].answer.rows(['c'])
  expect(list).toMatchObject({ rows: ['a', 'b', 'c'], isFinished: true, problem: null })
})

test('a reply that comes after a newer request is dropped', () => {
  const { list, asked } = listOfTwo()
  list.load()
  list.load()
  asked[1].answer.rows(['new', 'rows'])
  asked[0].answer.rows(['old'])
  asked[0].answer.fail()
  expect(list).toMatchObject({ rows: ['new', 'rows'], isFinished: false, problem: null })
})

test('an older page that comes before the newest request is answered is dropped', () => {
  const { list, asked } = listOfTwo()
  list.load()
  asked[0].answer.rows(['a', 'b'])
  list.more()
  // `load` does not wait for the open page 2 as `more` would; it makes that request outdated. The
  // list goes on loading until page 1 answers, which replaces the rows.
  list.load()
  asked[1].answer.rows(['old', 'page'])
  expect(list).toMatchObject({ rows: ['a', 'b'], isLoading: true })
  asked[2].answer.rows(['new'])
  expect(list).toMatchObject({ rows: ['new'], isLoading: false })
})

test('a row is looked for on all pages', async () => {
  // The short second page does not end the search, only the empty third does: 'd' gives null
  // there. If that page fails, nobody can say, so the result is undefined.
  const pages = [['a', 'b'], ['c'], []]
  const find = (wanted: string, fails = false) =>
    findOnPages<string>(
      (page, answer) => {
        if (page === 3 && fails) return answer.fail()
        answer.rows(pages[page - 1])
      },
      (rows) => rows.find((row) => row === wanted),
    )
  expect([await find('c'), await find('d'), await find('d', true)]).toEqual(['c', null, undefined])
})

test('something else than a list does not say that there is nothing', () => {
  const { list, asked } = listOfTwo()
  list.load()
  // `{}` cannot be read as a list, so it must end as a failure that can be retried, not as
  // `empty`.
  asked[0].answer.rows({} as never)
  expect(list).toMatchObject({ rows: [], isLoading: false, problem: { state: 'failed' } })
})
