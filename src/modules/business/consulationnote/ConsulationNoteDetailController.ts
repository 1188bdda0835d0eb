/*
 * Loads one consultation, into `note` for a joint one or into `sample` for pathology, by the
 * `consType` it was opened with. At most one of the two is set, and neither is when the opener's
 * `isOwn` does not hold. From a loaded `note` the user goes on to the report or to the upload, and
 * `isOwn` is handed along.
 */
import { LoadedRecord, type OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import {
  ConsulationNoteService,
  type ConsultationNoteDetail,
  type PathologyNoteDetail,
} from './ConsulationNoteService'
import { ownFiles } from './notes'

declare module '@/screen_framework/states' {
  interface Opened {
    /**
     * The union ties each kind to its own id, so that an opener cannot mix them up.
     */
    consulationnotedetail: { isOwn: () => boolean } & (
      { consType: 'MDT'; reservationId?: Code } | { consType: 'RPP'; consultPatientKeyId?: Code }
    )
  }
}

/** An answer without a record has failed. */
const orRefused = <T>(reply: Parameters<OnReply<T>>[0], isThere: boolean) =>
  reply.success && !isThere ? { success: false, message: '获取数据失败，请稍后重试', data: null } : reply

/** One consultation: who holds it, what they were told and what they say. Seen only while its patient is the current one. */
export class ConsulationNoteDetailController extends Scope {
  readonly note: LoadedRecord<ConsultationNoteDetail> | null = null
  readonly sample: LoadedRecord<PathologyNoteDetail> | null = null
  /**
   * Partial, since the page may come up without parameters; `isOwn` is missing then and nothing is
   * loaded.
   */
  private readonly opened: Partial<Opened['consulationnotedetail']>

  constructor(
    private readonly router: Router,
    service: ConsulationNoteService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.opened = router.opened('consulationnotedetail')
    const { opened } = this
    // Leaves before a request is made or a listener registered. Both records stay null, so `isOwn`
    // remains false for this controller.
    if (!opened.isOwn?.()) return
    if (opened.consType === 'RPP')
      this.sample = new LoadedRecord('opened', (onReply, onError) =>
        service.getRPPDetailList(
          opened.consultPatientKeyId,
          (reply) => onReply(orRefused(reply, !!reply.data)),
          onError,
        ),
      )
    else
      this.note = new LoadedRecord('opened', (onReply, onError) => {
        // Without an id the request still goes out, and an answer that names no consultation
        // counts as failed.
        const id = 'reservationId' in opened ? opened.reservationId : undefined
        service.getMDTDetailList(
          id,
          // A record that names no consultation is none.
          (reply) => onReply(orRefused(reply, !!reply.data?.applyDto?.reservationId)),
          onError,
        )
      })
    // Pictures may have been added.
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'back', action: () => this.note?.load() })
  }

  get isOwn() {
    // Asked anew at each read, so it turns false when the patient changes while the page is open.
    return !!(this.note ?? this.sample) && !!this.opened.isOwn?.()
  }
  get pictures() {
    // A file without an address keeps its place as ''.
    return ownFiles(this.note?.data?.fileList).map(({ url = '' }) => url)
  }
  get isHeld() {
    // False while nothing is loaded, as '' is not in the list.
    return ['ongoing', 'finished'].includes(this.note?.data?.status ?? '')
  }

  /**
   * Needs a loaded `note`: the `!` checks nothing at run time, so this must not be offered for a
   * sample or before the answer is in.
   */
  goConsulationReport() {
    this.router.go('consulationnotereport', { reportData: this.note!.data!, isOwn: this.opened.isOwn! })
  }
  /**
   * Needs a loaded `note` as well. The files go along as they are here; on the way back the
   * listener loads the record again.
   */
  goToUploadMaterial() {
    const { applyDto, fileList: files } = this.note!.data!
    const { isOwn } = this.opened
    this.router.go('uploadMaterial', { reservationId: applyDto?.reservationId, files, isOwn: isOwn! })
  }
}

VumoModule()
  .group('vumo.helvaran.consulationnote.detail.controller')
  .type('controller')
  .name('ConsulationNoteDetailController')
  .params(['Router', 'ConsulationNoteService', 'VumoListenerRegister'])
  .action((...services) => new ConsulationNoteDetailController(...services))
  .build()
