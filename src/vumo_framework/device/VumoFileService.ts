import { plugins, type OnDone, type OnFail, type ReadEvent } from '@/screen_framework/plugins'
import { VumoModule } from '../VumoModule'

/** Files that the shell keeps for the app, and pictures of the device. */
export class VumoFileService {
  writeFile(
    onWrite: OnDone<void>,
    onFail: OnFail,
    [data, directory, name]: [data: string, directory: string, name: string],
  ) {
    plugins().fileSystem?.write(onWrite, onFail, { directory, name, data })
  }
  /** The text is the `target.result` of what it gives; a missing file is made and read as empty. */
  readFile(onLoadEnd: OnDone<ReadEvent>, onFail: OnFail, path: string) {
    plugins().fileSystem?.readAsText(onLoadEnd, onFail, path)
  }
  readImgAsDataURL(onLoadEnd: OnDone<ReadEvent>, onFail: OnFail, address: string) {
    plugins().fileSystem?.readAsDataURL(onLoadEnd, onFail, address)
  }

  /** One after another; a failure ends it and gives the pictures read so far. */
  readMutilImgs(
    onDone: OnDone<string[]>,
    onFail: (dataUrls: string[]) => void,
    addresses?: readonly string[] | null,
  ) {
    if (!addresses?.length) return
    const dataUrls: string[] = []
    const readNext = () =>
      this.readImgAsDataURL(
        ({ target }) => {
          dataUrls.push(target.result)
          if (dataUrls.length === addresses.length) onDone(dataUrls)
          else readNext()
        },
        () => onFail(dataUrls),
        addresses[dataUrls.length],
      )
    readNext()
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoFileService: VumoFileService
  }
}

VumoModule()
  .group('vumo.framework.service.file')
  .type('service')
  .name('VumoFileService')
  .action(() => new VumoFileService())
  .build()
