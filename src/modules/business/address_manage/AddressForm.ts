/*
 * Holds the fields of a delivery address, checks them and sends them, for adding as well as
 * editing. save() stops at the first problem and shows it at its field; otherwise it builds a
 * record and hands it to send(), which calls the subclass's store() and, on success, goOn().
 */
import { Current } from '@/common/Current'
import type { FieldName } from '@/common/field_names'
import { isMobile } from '@/common/identity'
import { type Region, regionText } from '@/common/region'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { type DeliveryRange, SendAddressService } from '../appoint/SendAddressService'
import type { AddressModel, Outcome } from './AddressmanageService'

/** A delivery address that is being written. */
export abstract class AddressForm extends Scope {
  readonly sending = new Sending()
  /**
   * Copies of the text fields, so typing does not change the record the opener passed in.
   */
  readonly address: Pick<AddressModel, 'NAME' | 'PHONE_NUMBER' | 'DETIL_ADDRESS'>
  region: Region
  /** Where the hospital delivers to; all regions while that is not known. */
  range: DeliveryRange = {}

  constructor(
    protected readonly current: Current,
    ranges: SendAddressService,
    protected readonly message: VumoMessageService,
    protected readonly screen: 'add_address' | 'edit_address',
    address: AddressModel,
    ROUTER?: string,
  ) {
    super()
    const { NAME = '', PHONE_NUMBER = '', DETIL_ADDRESS = '' } = address
    this.address = { NAME, PHONE_NUMBER, DETIL_ADDRESS }
    // Levels without a code drop out, so an empty address gives an empty region, which problem()
    // reports. A place with two levels, such as 810000 and 810100, keeps two entries.
    this.region = [
      { value: address.PROVINCE_CODE ?? '', text: address.PROVINCE ?? '' },
      { value: address.CITY_CODE ?? '', text: address.CITY ?? '' },
      { value: address.COUNTY_CODE ?? '', text: address.COUNTY ?? '' },
    ].filter(({ value }) => value)
    const { id } = current.hospital
    // An empty ROUTER counts as 'center' too, hence ||. Without a hospital id the range stays {}.
    if (id) ranges.queryRange(id, ROUTER || 'center', (range) => (this.range = range))
  }

  save() {
    const problem = this.problem()
    if (problem) {
      const [field, content] = problem
      return this.message.broadcast({ content, field })
    }
    // Taken by position: province, city, county. With two levels, COUNTY and COUNTY_CODE are
    // undefined.
    const [PROVINCE, CITY, COUNTY] = this.region.map(({ text }) => String(text))
    const [PROVINCE_CODE, CITY_CODE, COUNTY_CODE] = this.region.map(({ value }) => String(value))
    // PHONE_NUMBER follows the spread so that the trimmed one wins: ' +8613900000001 ' goes out as
    // '+8613900000001'.
    const record: AddressModel = {
      ...this.address,
      PHONE_NUMBER: this.address.PHONE_NUMBER?.trim(),
      ADDRESS: regionText(this.region),
      ...{ PROVINCE, PROVINCE_CODE, CITY, CITY_CODE, COUNTY, COUNTY_CODE },
    }
    void this.send(record)
  }

  private async send(record: AddressModel) {
    if (this.sending.isBusy) return
    const release = this.sending.hold()
    // Three endings: null leaves the user on the form with a notice that the result is unclear, a
    // refusal shows its message, and success also goes on.
    const tell = this.whileShown((reply: Outcome) => {
      if (!reply) {
        const unclear = '网络不稳定，还不知道地址是否已保存，请稍后再试'
        return this.message.refused(null, textsOf(this.screen)('unclear', unclear))
      }
      this.message.outcome(reply)
      if (reply.success) this.goOn()
    })
    // The slot is freed before the reply is told, and also when store() fails, so the form can be
    // sent again.
    tell(await this.store(record).finally(release))
  }
  /** Ends with null when nobody knows whether it was saved. */
  protected abstract store(record: AddressModel): Promise<Outcome>
  protected abstract goOn(): void

  /**
   * Gives the first problem in the order name, region, detail, phone, or null when there is none.
   * Text made of blanks counts as empty.
   */
  private problem(): [field: FieldName, text: string] | null {
    const text = textsOf(this.screen)
    const { NAME, DETIL_ADDRESS, PHONE_NUMBER = '' } = this.address
    if (!NAME?.trim()) return ['name', text('noName', '收货人姓名不能为空！')]
    if (!this.region.length) return ['region', text('noRegion', '区域选择不能为空！')]
    if (!DETIL_ADDRESS?.trim()) return ['detail', text('noDetail', '详细地址不能为空！')]
    if (!PHONE_NUMBER.trim()) return ['phone', text('noPhone', '手机号不能为空！')]
    return isMobile(PHONE_NUMBER.trim())
      ? null
      : ['phone', text('wrongPhone', '手机号格式有误，请重新输入！')]
  }
}
