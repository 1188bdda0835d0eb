import type { ServerResult } from '@/app/HttpServiceBusService'
import { isYes } from '@/app/HttpServiceBus'
import { leaveScreen, onBack } from '@/common/navigation'
import { type Picture, PictureService } from '@/common/PictureService'
import type { Code } from '@/common/records'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { UnansweredService } from '@/common/UnansweredService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ConsulationNoteService, NOTES } from './ConsulationNoteService'
import { type MaterialFile, ownFiles } from './notes'

declare module '@/screen_framework/states' {
  interface Opened {
    uploadMaterial: { reservationId?: Code; files?: MaterialFile[]; isOwn: () => boolean }
  }
}

/** What a picture shows: the server takes a number for it and tells a code. */
export const kinds = [
  { type: 1, code: 'EXAMINATION', name: '检查' },
  { type: 2, code: 'INSPECTION', name: '检验' },
  { type: 3, code: 'MEDICAL_RECORD', name: '病历' },
  { type: 4, code: 'PACS', name: '影像' },
  { type: 5, code: 'OTHER', name: '其他' },
]
const MOST = 9
const codeOf = (picture: { type: number }) => kinds.find(({ type }) => type === picture.type)?.code

interface MaterialPicture extends Picture {
  type: number
}

/** Pictures for the doctors who will consult. */
export class UploadMaterialController extends Scope {
  /** Already there. */
  readonly files: MaterialFile[]
  pictures: MaterialPicture[] = []
  readonly sending = new Sending()
  /** Pictures were chosen: who has removed them again may not know whether they were sent. */
  private isChanged = false
  /** Nothing after a reload. */
  readonly reservationId?: Code
  readonly isOwn: () => boolean

  constructor(
    private readonly router: Router,
    private readonly service: PictureService,
    private readonly message: VumoMessageService,
    private readonly unanswered: UnansweredService,
    private readonly notes: ConsulationNoteService,
  ) {
    super()
    const { reservationId, files, isOwn = () => false } = router.opened('uploadMaterial')
    this.isOwn = isOwn
    this.reservationId = reservationId
    this.files = [...ownFiles(files)]
    onBack(() => this.goBack())
  }

  /** How many more the doctors take. */
  get length() {
    return MOST - this.files.length - this.pictures.length
  }
  filesOf(code?: string) {
    return this.files.filter(({ fileType }) => fileType === code).map(({ url = '' }) => url)
  }
  picturesOf(type: number) {
    return this.pictures.filter((picture) => picture.type === type)
  }

  add(type: number) {
    if (this.length <= 0) return this.say('最多只能上传9张图片')
    const take = (chosen: Picture[]) => {
      this.pictures.push(...chosen.map((picture) => ({ ...picture, type })))
      this.isChanged ||= !!chosen.length
    }
    this.service.chooseSeveral(this.length, take, { needsFiles: true })
  }
  doDeleteImg(type: number, index: number) {
    const gone = this.picturesOf(type)[index]
    this.pictures = this.pictures.filter((picture) => picture !== gone)
  }

  async doSubmit() {
    if (this.sending.isBusy) return
    if (!this.pictures.length) return this.say('请选择要上传的资料')
    const release = this.sending.hold()
    try {
      // Each that has arrived counts as sent: the next try does not send it again.
      for (const picture of [...this.pictures]) {
        const fileType = codeOf(picture)
        const hasArrived = await this.send(picture, fileType)
        if (!this.$isShown) return
        if (!hasArrived) return this.say('图片上传失败，请稍后重试')
        this.pictures = this.pictures.filter((one) => one !== picture)
        this.files.push({ source: 'PATIENT', url: picture.src, fileType })
      }
    } finally {
      release()
    }
    this.showDetail()
  }

  private async send({ address, type }: MaterialPicture, fileType?: string) {
    const { reservationId, service, notes } = this
    const known = this.filesOf(fileType).length
    const { reply, found } = await this.unanswered.send(
      ['material', reservationId, fileType, known, address],
      { reservationId, fileType, known },
      {
        send: () =>
          new Promise<ServerResult | null>((resolve) =>
            service.upload({
              url: `${NOTES}?loc=c&op=uploadPictureActionC`,
              address,
              params: { RESERVATION_ID: reservationId, FILE_TYPE: type },
              onReply: (reply) => resolve(reply ?? null),
            }),
          ),
        // The server gives pictures names of its own: one more of this kind is the one that was sent.
        look: async (sent) => {
          const files = await notes.loadMaterial(sent.reservationId)
          return (
            files && (files.filter((file) => file.fileType === sent.fileType).length > sent.known || null)
          )
        },
      },
    )
    return isYes(reply) || !!found
  }

  private showDetail() {
    const { router, reservationId, isOwn } = this
    if (router.behind === 'consulationnotedetail') return void router.back()
    router.makeBehindCurrent()
    router.go('consulationnotedetail', { consType: 'MDT', reservationId, isOwn })
  }

  private goBack() {
    if (!this.isChanged) return leaveScreen()
    const text = textsOf('upload_material')
    this.message.confirm({
      title: text('tips', '温馨提示'),
      content: text('unsent', '您的会诊资料暂未提交，是否确认离开'),
      okText: text('leave', '离开'),
      cancelText: text('stay', '继续上传'),
      isLoss: true,
      onSelect: (isOk) => isOk && leaveScreen(),
    })
  }
  private say(content: string) {
    this.message.broadcast({ content, duration: 2000 })
  }
}

VumoModule()
  .group('vumo.helvaran.consulationnote.upload_material.controller')
  .type('controller')
  .name('UploadMaterialController')
  .params(['Router', 'PictureService', 'VumoMessageService', 'UnansweredService', 'ConsulationNoteService'])
  .action((...services) => new UploadMaterialController(...services))
  .build()
