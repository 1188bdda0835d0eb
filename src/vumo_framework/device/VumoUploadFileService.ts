import { plugins, type OnDone, type OnFail } from '@/screen_framework/plugins'
import { VumoModule } from '../VumoModule'

export class VumoUploadFileService {
  /** Posts a file of the device as a form; `response` of the result is the server's text. */
  uploadFile(
    onSuccess: OnDone<{ response: string }>,
    onFail: OnFail,
    address: string,
    server: string,
    mimeType: string,
    params: Record<string, unknown> = {},
  ) {
    plugins().fileTransfer?.upload(onSuccess, onFail, {
      address,
      server: encodeURI(server),
      fieldName: 'file',
      fileName: fileNameOf(address),
      mimeType,
      params,
    })
  }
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
