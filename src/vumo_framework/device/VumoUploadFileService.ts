import { plugins, type OnDone, type OnFail } from '@/screen_framework/plugins'
import { VumoModule } from '../VumoModule'

export class VumoUploadFileService {
  /**
   * Posts a file of the device as a form; `response` of the result is the server's text. In a browser the
   * address is a data or object URL; without one only the fields are sent.
   */
  uploadFile(
    onSuccess: OnDone<{ response: string }>,
    onFail: OnFail,
    address: string | undefined,
    server: string,
    mimeType: string,
    params: Record<string, unknown> = {},
  ) {
    const given = Object.entries(params).filter(([, value]) => value !== undefined)
    const { fileTransfer } = plugins()
    if (!fileTransfer || !address) {
      post(address, encodeURI(server), given).then((response) => onSuccess({ response }), onFail)
      return
    }
    fileTransfer.upload(onSuccess, onFail, {
      address,
      server: encodeURI(server),
      fieldName: 'file',
      fileName: fileNameOf(address),
      mimeType,
      params: Object.fromEntries(given),
    })
  }
}

async function post(address: string | undefined, server: string, params: [string, unknown][]) {
  const form = new FormData()
  for (const [name, value] of params) form.set(name, String(value))
  if (address) {
    const file = await (await fetch(address)).blob()
    form.set('file', file, `picture.${file.type.split('/').pop()}`)
  }
  const reply = await fetch(server, { method: 'POST', body: form })
  if (!reply.ok) throw new Error(String(reply.status))
  return reply.text()
}

/** Picked pictures may be called "IMG_1.jpg?17": the number, which is new each time, names the file then. */
export function fileNameOf(address: string) {
  const segment = address.slice(address.lastIndexOf('/') + 1)
  if (!segment.includes('?')) return segment
  const extension = segment.split('?')[0].split('.').pop()
  return `${segment.split('?').pop()}.${extension}`
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoUploadFileService: VumoUploadFileService
  }
}

VumoModule()
  .group('vumo.framework.file.upload')
  .type('service')
  .name('VumoUploadFileService')
  .action(() => new VumoUploadFileService())
  .build()
