import { DeploymentConfig } from '@/app/DeploymentConfig'
import { signedAddress } from '@/app/launch_link'
import { HttpServiceBusService, type ServerResult } from '@/app/HttpServiceBusService'
import { plugins, type PictureOptions } from '@/screen_framework/plugins'
import { VumoCameraService } from '@/vumo_framework/device/VumoCameraService'
import { VumoUploadFileService } from '@/vumo_framework/device/VumoUploadFileService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { MessagingPageService } from './MessagingPageService'
import { isMessagingBrowser } from './messaging_browser'
import { pickFiles, shrink } from './picture_files'

export interface Picture {
  /** By which it is sent: of a file on the phone, of a picture in the messaging app, or the data themselves. */
  address: string
  /** What an image element shows. */
  src: string
  /** It lies in the messaging app, by whose server it goes. */
  isInMessagingApp?: boolean
}

type Source = 'camera' | 'album'
interface Choice extends PictureOptions {
  /** Of the sheet that a phone shows, with the sources in this order. */
  title?: string
  sources?: Source[]
}

interface Upload<T> {
  /** The operation's address as the request bus takes it, with its `op`. */
  url: string
  /** Of the picture; without one only the fields are sent. */
  address?: string
  params: Record<string, unknown>
  /** false: the screen tells of the upload itself, and can be left meanwhile. */
  showLoading?: boolean
  /** Gets nothing when no answer came that can be read. */
  onReply: (reply?: ServerResult<T>) => void
}

const LONGEST_UPLOAD = 60_000
const [WIDTH, HEIGHT] = [1200, 900]
/** Longest side of what the page shows of a file. */
const PREVIEW = 800
const ACCEPTED = 'image/jpeg,image/png,image/bmp'
const FORMATS = /\.(jpe?g|png|bmp)$/i
const ignore = () => {}

/** Pictures from the camera or the album to the server, wherever the app runs. */
export class PictureService {
  constructor(
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly camera: VumoCameraService,
    private readonly files: VumoUploadFileService,
    private readonly messagingPage: MessagingPageService,
    private readonly server: HttpServiceBusService,
  ) {}

  /** In the messaging app pictures go by its own server. */
  get isFromMessagingApp() {
    return isMessagingBrowser() && !!plugins().messagingPage
  }

  /** Lets the user take or choose a picture; who cancels hears nothing more. */
  choose(onChosen: (picture: Picture) => void, { title, sources, ...options }: Choice = {}) {
    const { targetWidth = WIDTH, targetHeight = HEIGHT } = options
    if (this.isFromMessagingApp) return this.offerApp(() => this.chooseImage(1, ([first]) => onChosen(first)))
    if (!plugins().cameraPlugin)
      return pickFiles(false, 'image/*', (files) =>
        this.read(files, targetWidth, targetHeight, ([one]) => onChosen(one)),
      )

    const offered = sources ?? ['camera', 'album']
    const names = {
      camera: this.i18n.get('authentication.takePhotos', '拍照'),
      album: this.i18n.get('authentication.fromPhotos', '从相册选择'),
    }
    this.message.actionsheet({
      title,
      buttons: offered.map((source) => ({ text: names[source] })),
      cancelButton: true,
      onClick: (index) =>
        index >= 0 && this.getPicture(offered[index], { targetWidth, targetHeight, ...options }, onChosen),
    })
  }

  /**
   * Lets the user choose up to `most` pictures of the album at once. `needsFiles`: the server takes nothing from the
   * messaging app's.
   */
  chooseSeveral(most: number, onChosen: (pictures: Picture[]) => void, { needsFiles = false } = {}) {
    const fromAlbum = { sizeType: ['compressed'], sourceType: ['album'] }
    if (this.isFromMessagingApp && !needsFiles) return this.chooseImage(most, onChosen, fromAlbum)
    const { device, imagePicker, vumoImagePicker } = plugins()
    if (!device || !(imagePicker || vumoImagePicker))
      return pickFiles(true, ACCEPTED, (files) => {
        const fitting = files.filter(({ name }) => FORMATS.test(name))
        if (fitting.length < files.length) {
          if (files.every(({ type }) => /^image\/\w/.test(type)))
            this.refuse('commonText.wrongFormat', '图片格式不正确！')
          else this.refuse('commonText.noPicture', '文件必须为图片！')
        }
        const take = (shown: Picture[]) =>
          onChosen(shown.map(({ src }, at) => ({ src, address: URL.createObjectURL(fitting[at]) })))
        this.read(fitting.slice(0, most), PREVIEW, PREVIEW, take)
      })
    const take = (addresses: string[]) => onChosen(addresses.map((address) => ({ address, src: address })))
    const fail = () => this.refuse('commonText.pickFailed', '选择照片失败')
    this.camera.getPictures(take, fail, { maximumImagesCount: most, quality: 50 })
  }

  private getPicture(source: Source, options: PictureOptions, onChosen: (picture: Picture) => void) {
    const isCamera = source === 'camera'
    const usual: PictureOptions =
      plugins().device?.platform === 'Android'
        ? { encodingType: 'jpeg', sourceType: isCamera ? 'camera' : 'savedAlbum', allowEdit: isCamera }
        : { saveToPhotoAlbum: true, sourceType: isCamera ? 'camera' : 'library', allowEdit: true }
    const take = (address: string) => onChosen({ address, src: address })
    this.camera.getPicture(take, ignore, { quality: 40, ...usual, ...options })
  }

  private async read(files: File[], width: number, height: number, onRead: (pictures: Picture[]) => void) {
    if (!files.length) return
    const pictures: Picture[] = []
    // A slow phone takes seconds for a large photo.
    this.message.loading({ content: this.i18n.get('commonText.readingPicture', '正在读取照片') })
    try {
      for (const file of files) {
        const src = await shrink(file, width, height)
        pictures.push({ address: src, src })
      }
    } catch {
      return this.refuse()
    } finally {
      this.message.hideLoading()
    }
    onRead(pictures)
  }

  // In the messaging app's browser

  private offerApp(onGoOn: () => void) {
    const { APP_DOWNLOAD_URL } = DeploymentConfig
    if (!APP_DOWNLOAD_URL) return onGoOn()
    this.message.confirm({
      content: this.i18n.get(
        'comm_patient_detail.wxPhotoTips',
        '微信公众号暂不支持图片裁剪，下载岚禾APP，给您更优质的业务体验',
      ),
      cancelText: this.i18n.get('comm_patient_detail.keepUp', '继续上传'),
      okText: this.i18n.get('comm_patient_detail.goDownload', '去下载'),
      tapBgToClose: true,
      onSelect: (isOk) => {
        if (isOk) location.assign(APP_DOWNLOAD_URL)
        else if (isOk === false) onGoOn()
      },
    })
  }

  private chooseImage(
    count: number,
    onChosen: (pictures: Picture[]) => void,
    kinds = { sizeType: ['original'], sourceType: ['album', 'camera'] },
  ) {
    const operations = ['chooseImage', 'previewImage', 'getLocalImgData', 'uploadImage']
    this.messagingPage.open(signedAddress(), operations, (page) =>
      page.chooseImage({
        count,
        ...kinds,
        success: async ({ localIds }) => {
          const pictures: Picture[] = []
          try {
            for (const address of localIds)
              pictures.push({ address, src: await this.getLocalImgData(address), isInMessagingApp: true })
          } catch {
            return this.refuse()
          }
          if (pictures.length) onChosen(pictures)
        },
        fail: () => this.refuse(),
      }),
    )
  }

  /** On iOS the page shows the messaging app's pictures by their data only. */
  private getLocalImgData(localId: string) {
    if (!/iPhone|iPad|iPod/.test(navigator.userAgent)) return Promise.resolve(localId)
    return new Promise<string>((resolve, reject) => {
      const page = plugins().messagingPage
      if (!page?.getLocalImgData) return reject()
      page.getLocalImgData({ localId, success: ({ localData }) => resolve(localData), fail: reject })
    })
  }

  /** Gives the id by which the hospital's server gets the picture from the messaging app's. */
  uploadToMessagingApp(
    localId: string,
    onSent: (serverId: string) => void,
    onFail: () => void,
    isShowProgressTips: 0 | 1 = 1,
  ) {
    plugins().messagingPage?.uploadImage({
      localId,
      isShowProgressTips,
      success: ({ serverId }) => onSent(serverId),
      fail: onFail,
    })
  }

  // Everywhere else

  /** Posts a picture with the fields of a form, past the request bus. */
  upload<T = unknown>({ url, address, params, showLoading = true, onReply }: Upload<T>) {
    let isOver = false
    const end = (response?: string) => {
      if (isOver) return
      isOver = true
      clearTimeout(timer)
      if (showLoading) this.message.hideLoading()
      onReply(replyIn(response))
    }
    const timer = setTimeout(end, LONGEST_UPLOAD)
    const content = this.i18n.get('commonText.uploadingTips', '上传中...')
    if (showLoading) this.message.loading({ content, duration: LONGEST_UPLOAD })
    this.files.uploadFile(
      ({ response }) => end(response),
      () => end(),
      address,
      this.server.parseUrl(url),
      'image/jpeg',
      params,
    )
  }

  /**
   * One after the other, with what `requestOf` says; the first that fails ends it, and so does `isWanted` when the
   * pictures are not needed any more.
   */
  async uploadAll(
    pictures: Picture[],
    requestOf: (index: number) => Pick<Upload<unknown>, 'url' | 'params'>,
    isWanted: () => boolean,
  ) {
    const content = this.i18n.get('commonText.uploadingTips', '上传中...')
    for (const [index, picture] of pictures.entries()) {
      this.message.loading({ content, duration: LONGEST_UPLOAD })
      const isSent = await this.send(picture, requestOf(index))
      if (!isWanted()) return false
      this.message.hideLoading()
      if (isSent) continue
      this.refuse('commonText.uploadFailed', '图片上传失败，请稍后重试')
      return false
    }
    return true
  }

  private send(
    { address, isInMessagingApp }: Picture,
    { url, params }: Pick<Upload<unknown>, 'url' | 'params'>,
  ) {
    return new Promise<boolean>((resolve) => {
      const onReply = (reply?: ServerResult) => resolve(!!reply?.success)
      const request = { url, showLoading: false, onReply }
      if (!isInMessagingApp) return this.upload({ ...request, address, params })
      this.uploadToMessagingApp(
        address,
        (serverId) => this.upload({ ...request, params: { ...params, serverId } }),
        () => resolve(false),
        0,
      )
    })
  }

  private refuse(key = 'account_authentication.readImgFail', text = '读取照片信息失败，请稍后重试') {
    this.message.broadcast({ content: this.i18n.get(key, text) })
  }
}

function replyIn(response?: string) {
  try {
    return JSON.parse(response || 'null') ?? undefined
  } catch {
    return undefined
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PictureService: PictureService
  }
}

VumoModule()
  .group('vumo.helvaran.common.picture.service')
  .type('service')
  .name('PictureService')
  .params([
    'VumoMessageService',
    'VumoI18nService',
    'VumoCameraService',
    'VumoUploadFileService',
    'MessagingPageService',
    'HttpServiceBusService',
  ])
  .action((...services) => new PictureService(...services))
  .build()
