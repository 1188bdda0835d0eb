import { Refusal, store } from '../core/operations'
import { escapeHtml, page } from '../core/pages'
import { slide } from './pictures'

interface Photo {
  data: Uint8Array
  about: string
}
const photos = store<Photo[]>(() => [])
const ADDRESS = '/demo/photo/'

/** Smaller files hold no picture on which anything can be read. */
const LEAST_BYTES = 8000

/** Keeps a photo that the app sent and gives its address. */
export async function keepPhoto(file: Blob | undefined, about: string) {
  const data = new Uint8Array((await file?.arrayBuffer()) ?? [])
  if (data[0] !== 0xff || data[1] !== 0xd8) throw new Refusal('无法读取该照片，请重新选择')
  if (data.length < LEAST_BYTES) throw new Refusal('照片不清晰，请重新拍摄')
  photos.value.push({ data, about })
  return ADDRESS + photos.value.length
}

/** What patients send with an illness, by the number that their order names. */
const sent = store(() => new Map<string, string[]>())
export async function keepIllnessPicture(sequenceNo = '', file?: Blob, serverId?: string, kind?: string) {
  if (!file && !serverId) throw new Refusal('无法读取该照片，请重新选择')
  if (file) photos.value.push({ data: new Uint8Array(await file.arrayBuffer()), about: '病情图片' })
  // What the messaging app has is fetched from there.
  const picture = file ? ADDRESS + photos.value.length : slide('来自微信的图片', '', 'leaf')
  const address = picture + (kind ? `#${kind}` : '')
  sent.value.set(sequenceNo, [...picturesUnder(sequenceNo), address])
}
export const picturesUnder = (sequenceNo = '') => sent.value.get(sequenceNo) ?? []

export const photoAt = (path: string) =>
  path.startsWith(ADDRESS) ? photos.value[Number(path.slice(ADDRESS.length)) - 1]?.data : undefined

page(
  '/demo/photos',
  () =>
    photos.value
      .map(
        ({ about }, at) =>
          `<figure><img src="${ADDRESS}${at + 1}" alt="" width="300"><figcaption>${escapeHtml(about)}</figcaption></figure>`,
      )
      .join('') || '<p>尚未收到任何照片。</p>',
  '收到的照片',
)
