/*
 * Shows the account's delivery addresses and lets the user pick the one in use, delete one, or go
 * to the forms for adding and editing. Picking and deleting both run through change(), which lets
 * out one request at a time and reloads the list when no answer came. While such a request is
 * under way, going back shows a message instead of leaving.
 */
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { LoadedList } from '@/common/LoadedRecord'
import { leaveScreen, onBack } from '@/common/navigation'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AddressmanageService, type AddressModel, type Outcome } from './AddressmanageService'

declare module '@/screen_framework/states' {
  interface Opened {
    /** The server is told who opens the address book. */
    address_manage: { ROUTER?: string }
  }
}

/** All delivery addresses; one of them is used. */
export class AddressManageController extends Scope {
  readonly addresses: LoadedList<AddressModel>
  readonly sending = new Sending()
  private readonly ROUTER: string
  private readonly text = textsOf('address_manage')

  constructor(
    private readonly current: Current,
    private readonly service: AddressmanageService,
    private readonly router: Router,
    private readonly message: VumoMessageService,
  ) {
    super()
    // Goes along with the list query and is handed to both forms; '' when the opener gave none.
    this.ROUTER = router.opened('address_manage').ROUTER ?? ''
    // Whoever needs the address asks for it once this is left.
    onBack(() =>
      this.sending.isBusy
        ? message.broadcast({ content: this.text('saving', '正在保存，请稍候') })
        : leaveScreen(),
    )
    this.addresses = new LoadedList(
      'account',
      (onReply, onError) => service.queryAllAddressData(current.user.USER_ID, this.ROUTER, onReply, onError),
      { empty: this.text('empty', '还没有收货地址') },
    )
  }

  isCurrent({ CURRENT_ADDRESS }: AddressModel) {
    return isCode(CURRENT_ADDRESS, 1)
  }

  /** Not the whole number. */
  regPhoneNum({ PHONE_NUMBER }: AddressModel) {
    // '13900000001' becomes '139****0001'; a missing number gives just '****'.
    const number = String(PHONE_NUMBER ?? '')
    return `${number.slice(0, 3)}****${number.slice(7, 11)}`
  }

  choose(address: AddressModel) {
    if (this.isCurrent(address)) return
    void this.change(
      () => this.service.selAddress(this.current.user.USER_ID, address.ADDRESS_ID),
      (reply) => {
        // A refusal leaves the flags as they were, so the list keeps showing the address that was
        // in use.
        if (!reply.success) return this.message.refused(reply, undefined, 2000)
        // Moves the flag within the loaded list, without another query: the chosen address gets 1,
        // the others 0.
        for (const one of this.addresses.data ?? [])
          one.CURRENT_ADDRESS = one.ADDRESS_ID === address.ADDRESS_ID ? 1 : 0
      },
    )
  }

  delete(address: AddressModel) {
    this.message.confirm({
      title: this.text('reminder', '提示'),
      content: this.text('confirmDelete', '您是否确认删除？'),
      about: `${address.NAME} ${address.DETIL_ADDRESS}`,
      okText: this.text('delete', '删除'),
      isLoss: true,
      onSelect: (isOk) => {
        if (!isOk) return
        void this.change(
          () => this.service.delAddressData(address.ADDRESS_ID),
          (reply) => {
            this.message.outcome(reply)
            // The list is read again rather than shortened here, so it shows what the server
            // holds.
            if (reply.success) this.addresses.load()
          },
        )
      },
    })
  }

  /** Without an answer the list says what has become of it. */
  private async change(send: () => Promise<Outcome>, onReply: (reply: NonNullable<Outcome>) => void) {
    // A second choice or deletion is dropped, not queued, since both share this slot.
    if (this.sending.isBusy) return
    const release = this.sending.hold()
    // Freed as soon as the request ends, even by an error; otherwise the screen could neither
    // change anything nor be left.
    const reply = await send().finally(release)
    // null means that no answer came: the change may or may not have happened, so the list is read
    // again.
    if (reply) onReply(reply)
    else this.addresses.load()
  }

  add() {
    this.router.go('add_address', { ROUTER: this.ROUTER })
  }
  edit(editAddressModel: AddressModel) {
    // The whole record goes along, so the edit form can fill itself without another query.
    this.router.go('edit_address', { ROUTER: this.ROUTER, editAddressModel })
  }
}

VumoModule()
  .group('vumo.helvaran.address_manage.controller')
  .type('controller')
  .name('AddressManageController')
  .params(['Current', 'AddressmanageService', 'Router', 'VumoMessageService'])
  .action((...services) => new AddressManageController(...services))
  .build()
