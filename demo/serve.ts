/*
 * Answers each request by trying one source after another: the control paths for faults and for a
 * reset, then photos, then rendered pages, and last the operations behind answer. The first that
 * knows the path ends the response. The posted body is read just before answer is called, since
 * the steps before it need no more than the path and the query.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Connect } from 'vite'
import { answer, reset, setFault, type Fault } from './core/operations'
import { renderPage } from './core/pages'
import './operations'
import { photoAt } from './world/photos'

/**
 * Joins the bytes before they are decoded, so a character split between two chunks stays whole.
 */
async function bodyOf(request: IncomingMessage) {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk as Buffer)
  return Buffer.concat(chunks)
}

/** What was posted: a text, or a form with a file. */
async function postedWith(request: IncomingMessage) {
  if (request.method !== 'POST') return { body: '' }
  const body = await bodyOf(request)
  const type = request.headers['content-type'] ?? ''
  if (!type.startsWith('multipart/')) return { body: body.toString() }
  // Response does the parsing; it needs the request's own content type, which carries the boundary
  // between the parts.
  const form = await new Response(body, { headers: { 'Content-Type': type } }).formData()
  return { body: '', form }
}

/** Answers as the demo hospital; what it does not know goes on to `next`. */
export const serve: Connect.NextHandleFunction = async (
  request: IncomingMessage,
  response: ServerResponse,
  next,
) => {
  // request.url has path and query but no host, so parsing it takes a base.
  const url = new URL(request.url ?? '/', 'http://localhost')
  if (url.pathname === '/demo/fault') {
    setFault(url.searchParams.get('op') ?? '*', url.searchParams.get('how') as Fault | null)
    return void response.end()
  }
  if (url.pathname === '/demo/reset') {
    reset()
    return void response.end()
  }
  const photo = photoAt(url.pathname)
  if (photo) {
    response.setHeader('Content-Type', 'image/jpeg')
    return void response.end(photo)
  }
  // /a/ and /a reach renderPage alike; / becomes an empty string.
  const html = renderPage(url.pathname.replace(/\/$/, ''))
  if (html) {
    response.setHeader('Content-Type', 'text/html; charset=utf-8')
    return void response.end(html)
  }
  const found = await answer({
    method: request.method ?? 'GET',
    path: url.pathname,
    query: url.search.slice(1),
    ...(await postedWith(request)),
  })
  if (!found) return next()
  response.statusCode = found.status
  response.setHeader('Content-Type', 'application/json; charset=utf-8')
  // The browser tests look for it.
  if (found.fault) response.setHeader('X-Fault', encodeURIComponent(found.fault))
  response.end(found.body)
}
