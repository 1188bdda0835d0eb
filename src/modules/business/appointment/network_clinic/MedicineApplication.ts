import type { FieldName } from '@/common/field_names'
import { PictureChoice } from '@/common/PictureChoice'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import { plugins } from '@/screen_framework/plugins'
import { Live } from '@/screen_framework/scope'
import '@/vumo_framework/VumoMessageService'
import { inReadableSigns, isReadable } from '../../consultation/consult_text'
import { sentText } from './online_visit'
import type { PurchaseApplication } from './PurchaseMedinceService'
import './PurchaseMedinceService'

/** Characters that a description must exceed, and the most that it and each list may have; a gap counts as "&nbsp;". */
const SHORT = 20
export const LONG = 200
export const LONGEST_LIST = 250

const readable = (text: string) => inReadableSigns(text, { hasLines: true }).trim()

/** What a patient asks a doctor for: medicine, examinations or both. */
export class MedicineApplication extends Live {
  illnessDesc = ''
  medicineList = ''
  checkList = ''
  readonly pictures = new PictureChoice(() => this.mayAddPicture())

  empty() {
    this.illnessDesc = this.medicineList = this.checkList = ''
    this.pictures.empty()
  }

  private mayAddPicture() {
    const platform = plugins().device?.platform
    if (platform === 'Android' || platform === 'iOS') return true
    return this.tell('picturesInApp', '暂不支持，请使用岚禾诊APP上传照片')
  }

  /** Else the patient has read what is missing. */
  isComplete() {
    const { CONDITION_DESCRIPTION: description, DRUG_LIST, EXAM_TEST_ITEMS } = this.texts
    if (!description) return this.tell('noDescription', '病情描述不能为空', 'illnessDesc')
    if (description.length <= SHORT)
      return this.tell('shortDescription', '病情描述字数不能小于20', 'illnessDesc')
    if (description.length > LONG)
      return readable(this.illnessDesc).length > LONG
        ? this.tell('longDescription', '病情描述字数不能大于200', 'illnessDesc')
        : this.tell('manyGaps', '病情描述过长：每个空格按6个字、换行按4个字计算，请删减', 'illnessDesc')
    if (!isReadable(description, 'illnessDesc')) return false
    if (!DRUG_LIST && !EXAM_TEST_ITEMS)
      return this.tell('noList', '药品清单或者检查检验单不能都为空', 'medicineList')
    // The texts travel in the address, which servers cut off at 8 KB.
    for (const [list, field] of [
      [DRUG_LIST, 'medicineList'],
      [EXAM_TEST_ITEMS, 'checkList'],
    ] as const) {
      // As the field counts: there a gap takes no more room than any other character.
      if (readable(this[field]).length > LONGEST_LIST)
        return this.tell('longList', '清单字数不能大于250', field)
      if (!isReadable(list, field)) return false
    }
    return true
  }
  private tell(key: string, chinese: string, field?: FieldName) {
    const content = textsOf('purchase_medince')(key, chinese)
    injector.get('VumoMessageService').broadcast({ content, field, duration: 5000 })
    return false
  }

  private get texts() {
    return {
      CONDITION_DESCRIPTION: sentText(readable(this.illnessDesc)),
      DRUG_LIST: sentText(readable(this.medicineList)),
      EXAM_TEST_ITEMS: sentText(readable(this.checkList)),
    }
  }

  /** Sends the pictures, which come first; null when one did not arrive, or nobody wants them any more. */
  async prepare(
    HOSPITAL_ID: Code | undefined,
    isWanted: () => boolean,
  ): Promise<Omit<PurchaseApplication, 'REG_ID'> | null> {
    const { texts } = this
    const number = await this.pictures.send((pictures, IMG_SEQUENCE_NO) =>
      injector
        .get('PurchaseMedinceService')
        .uploadPictures(pictures, { IMG_SEQUENCE_NO, HOSPITAL_ID }, isWanted),
    )
    return number && isWanted() ? { ...texts, HOSPITAL_ID, IMG_SEQUENCE_NO: number } : null
  }
}
