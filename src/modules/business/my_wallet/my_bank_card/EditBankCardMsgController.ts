/*
 * Collects the data of a new bank card in `formMsgs`, checks them and has the card bound. The bank
 * follows from the card number or is picked from a list, and it decides whether province, city and
 * branch are asked for. These depend on each other in that order, so a change further up empties
 * what hangs on it. After a successful save the number is left in the shared `RebateBankService`,
 * which then prefers this card for the next cash-out.
 */
import type { FieldName } from '@/common/field_names'
import { isCode, isSameId } from '@/common/flags'
import { LoadedList } from '@/common/LoadedRecord'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { getNameOfBank, isSameBank, luhmCheck, withoutBlanks } from './card_numbers'
import {
  type BankCityRecord,
  type BankProvinceRecord,
  type BankTypeRecord,
  EditBankCardMsgService,
  type NewBankCard,
} from './EditBankCardMsgService'
import { RebateBankService } from './RebateBankService'

/** Their name says the city too. */
const CITIES = ['北京市', '上海市', '天津市', '重庆市', '香港', '澳门']
/** Of this bank no branch is needed. */
const WITHOUT_BRANCH = '500'

const text = (key: string, chinese: string) => textsOf('editBankCardMsg')(key, chinese)

/** Adds a bank card to the account. */
export class EditBankCardMsgController extends Scope {
  readonly bankType: LoadedList<BankTypeRecord>
  readonly bankArea: LoadedList<BankProvinceRecord>
  /** Of the chosen province. */
  bankCity: BankCityRecord[] = []
  readonly sending = new Sending()
  /**
   * Province and city can be typed as well as chosen. A name that matches no loaded record stands
   * here with an empty code, which is enough for submitting but not for looking up cities or
   * branches.
   */
  readonly formMsgs = {
    CARD_NAME: '',
    CARD_NO: '',
    /** The `BANK_ID` of the chosen bank. */
    BANK_CODE: '',
    BANK_NAME: '',
    BANK_PROVINCE_CODE: '',
    BANK_PROVINCE_NAME: '',
    BANK_CITY_CODE: '',
    BANK_CITY_NAME: '',
    BANK_BRANCH: '',
  }

  constructor(
    private readonly router: Router,
    private readonly service: EditBankCardMsgService,
    private readonly cashOut: RebateBankService,
    private readonly message: VumoMessageService,
  ) {
    super()
    // `answer` is the pair of callbacks for a reply and for an error, passed on as it comes.
    this.bankType = new LoadedList('everybody', (...answer) => service.loadCardStore(...answer))
    this.bankArea = new LoadedList('everybody', (...answer) => service.loadProvinceStore(...answer))
  }

  /**
   * Looked up anew at each read. As long as the banks are not loaded or none matches, `needsPlace`
   * and `needsBranch` are both false.
   */
  private get bank() {
    return this.bankType.data?.find(({ BANK_ID }) => isSameId(BANK_ID, this.formMsgs.BANK_CODE))
  }
  get needsPlace() {
    return !!this.bank && !isCode(this.bank.MAINTYPE_STATUS, 1)
  }
  /**
   * A bank with status 1 needs neither place nor branch. One with another status needs both,
   * except that the bank whose `BANK_ID` is 500 needs the place alone.
   */
  get needsBranch() {
    return this.needsPlace && !isCode(this.formMsgs.BANK_CODE, WITHOUT_BRANCH)
  }

  /** The number says whose card it is. */
  onInputCardNo() {
    // Fewer than six leading digits or an unlisted prefix give an empty name, and the bank chosen
    // before stays. A name that is known but not among the loaded banks passes undefined on, and
    // `takeBank` then empties the bank.
    const name = getNameOfBank(withoutBlanks(this.formMsgs.CARD_NO))
    if (name) this.takeBank(this.bankType.data?.find(({ BANK_NAME }) => isSameBank(BANK_NAME, name)))
  }
  chooseBank() {
    this.router.go('bank_list', {
      banks: this.bankType.data ?? [],
      onChosen: (bank) => {
        this.takeBank(bank)
        this.router.back()
      },
    })
  }
  private takeBank({ BANK_ID = '', BANK_NAME = '' }: BankTypeRecord = {}) {
    // Compared before the new id is written, because a branch belongs to the old bank. Taking the
    // same bank again, as happens with further digits of one number, keeps the branch.
    if (!isSameId(BANK_ID, this.formMsgs.BANK_CODE)) this.formMsgs.BANK_BRANCH = ''
    Object.assign(this.formMsgs, { BANK_CODE: BANK_ID, BANK_NAME })
  }

  /** Chosen or typed: a city and a branch of another province are none of this one's. */
  onProvinceChange(name: string) {
    // The same name reported again must not empty the city and the branch.
    if (name === this.formMsgs.BANK_PROVINCE_NAME) return
    const found = this.bankArea.data?.find(({ BANK_PROVINCE_NAME }) => BANK_PROVINCE_NAME === name)
    const BANK_PROVINCE_CODE = found?.BANK_PROVINCE_CODE ?? ''
    Object.assign(this.formMsgs, { BANK_PROVINCE_CODE, BANK_PROVINCE_NAME: name })
    // A city that was set goes, together with its code and its branch.
    this.onCityChange('')
    // Emptied before the request, so that `onCityChange` can't find a code in the former
    // province's list while the new one is on its way.
    this.bankCity = []
    if (BANK_PROVINCE_CODE)
      this.service.loadCityStore(BANK_PROVINCE_CODE, (cities) => {
        // Answers may overtake each other: if province A is chosen and then B, a late answer for A
        // finds B's code here and is dropped.
        if (BANK_PROVINCE_CODE === this.formMsgs.BANK_PROVINCE_CODE) this.bankCity = cities
      })
  }
  onCityChange(name: string) {
    if (name === this.formMsgs.BANK_CITY_NAME) return
    // A typed city that is not in the list gets an empty code, so its branch has to be typed too.
    const found = this.bankCity.find(({ BANK_CITY_NAME }) => BANK_CITY_NAME === name)
    Object.assign(this.formMsgs, {
      BANK_CITY_CODE: found?.BANK_CITY_CODE ?? '',
      BANK_CITY_NAME: name,
      BANK_BRANCH: '',
    })
  }
  /** Whether there are cities to choose from; says what is missing for it. */
  canChooseCity() {
    // A typed province without a code has no list of cities, so the message then goes to the city
    // field.
    const { BANK_PROVINCE_NAME, BANK_PROVINCE_CODE } = this.formMsgs
    if (!BANK_PROVINCE_NAME) this.complain('selectProvince', '请选择省份', 'province')
    else if (!BANK_PROVINCE_CODE) this.complain('selectCity', '请选择城市', 'city')
    return !!BANK_PROVINCE_CODE
  }

  /** Looks the branch up. */
  onBankBranchTap() {
    const { BANK_NAME, BANK_CITY_NAME, BANK_CITY_CODE } = this.formMsgs
    if (!BANK_NAME) return this.complain('bankTypePlaceHolder', '请选择所属银行', 'bank')
    if (!BANK_CITY_NAME) return this.complain('cardCityPlaceHolder', '请选择或输入城市', 'city')
    // The form's `BANK_CODE` holds a `BANK_ID`, whereas branches are looked up by the `BANK_CODE`
    // of the bank's own record. Hence the way through `bank`.
    const BANK_CODE = this.bank?.BANK_CODE
    if (!BANK_CODE || !BANK_CITY_CODE)
      return this.complain('belongBranchPlaceHolder', '请选择或输入所属支行', 'branch')
    this.router.go('rebateBankBranch', {
      codes: { BANK_CODE, BANK_CITY_CODE },
      onChosen: ({ BANK_BRANCH_NAME = '' }) => {
        this.formMsgs.BANK_BRANCH = BANK_BRANCH_NAME
        this.router.back()
      },
    })
  }

  /**
   * The checks run from top to bottom, and the first that fails ends the submit with one message
   * at its field.
   */
  onSubmitBtn() {
    const { CARD_NAME, CARD_NO, BANK_NAME, BANK_PROVINCE_NAME, BANK_CITY_NAME, BANK_BRANCH } = this.formMsgs
    const owner = CARD_NAME.trim()
    const number = withoutBlanks(CARD_NO)
    const known = getNameOfBank(number)
    // An empty or unlisted number has no known bank and passes on to the later checks. With a
    // known prefix and no bank chosen, the mismatch is reported, not the missing bank.
    if (known && !isSameBank(known, BANK_NAME))
      return this.complain('mismatching', '银行卡号和开户银行不匹配，请重新选择或输入！', 'bank')
    if (!owner) return this.complain('UserName', '请输入持卡人姓名！', 'owner')
    if (!number) return this.complain('CardNo', '请输入银行卡号！', 'number')
    if (!luhmCheck(number)) return this.complain('incorrectCard', '您输入的银行卡号有误', 'number')
    if (!BANK_NAME) return this.complain('Bank', '请选择所属银行！', 'bank')
    if (this.needsPlace && !(BANK_PROVINCE_NAME && BANK_CITY_NAME))
      return this.complain(
        'inputProvinceAndCity',
        '请选择或输入省份和城市！',
        BANK_PROVINCE_NAME ? 'city' : 'province',
      )
    if (this.needsBranch && !BANK_BRANCH)
      return this.complain('belongBranchPlaceHolder', '请选择或输入所属支行', 'branch')

    // A province in `CITIES` stands alone, as 北京市 does; otherwise both names are joined, so 广东省
    // and 深圳市 become 广东省深圳市.
    const place = CITIES.includes(BANK_PROVINCE_NAME)
      ? BANK_PROVINCE_NAME
      : BANK_PROVINCE_NAME + BANK_CITY_NAME
    // Spreading `false` adds no key, so `BANK_BELONG` is absent where no place is needed, while
    // `BANK_BRANCHE` is always there, if need be empty. A place or branch left in the form from
    // another bank is thus not sent.
    const card = {
      BANK_OWNER: owner,
      BANK_CARD_TYPE: BANK_NAME,
      BANK_CARD_NO: number,
      ...(this.needsPlace && { BANK_BELONG: place }),
      BANK_BRANCHE: this.needsBranch ? BANK_BRANCH : '',
    }
    void this.save(card)
  }

  private async save(card: NewBankCard) {
    // Checked and held without an await in between, so a second tap can't slip in and send the
    // card twice.
    if (this.sending.isBusy) return
    const release = this.sending.hold()
    const tell = this.whileShown((outcome: Awaited<ReturnType<EditBankCardMsgService['save']>>) => {
      // Null means that neither the reply nor the list of cards could tell. The card may be bound
      // by now, so this is not reported as a failure.
      if (!outcome) {
        const unclear = '网络不稳定，还不知道银行卡是否已绑定，请稍后再试'
        return this.message.refused(null, text('unclear', unclear))
      }
      // The reason for a refusal is read from `data`; an outcome worked out from the list of cards
      // has none.
      if (!outcome.success)
        return this.message.refused({ message: outcome.data ?? '' }, text('bankBindFail', '绑定失败！'))
      this.cashOut.addedNo = card.BANK_CARD_NO
      this.message.broadcast({ content: text('bankBindSuccess', '银行卡绑定成功') })
      // If the cash-out screen lies directly behind, one step leads there. Otherwise two steps
      // also pass the screen in between, such as the list of cards from which this form was
      // opened.
      this.router.back(this.router.behind === 'rebateBank' ? 1 : 2)
    })
    // The hold ends whether the save succeeds or throws, and before the outcome is told.
    tell(await this.service.save(card).finally(release))
  }

  private complain(key: string, chinese: string, field: FieldName) {
    this.message.broadcast({ content: text(key, chinese), field })
  }
}

VumoModule()
  .group('vumo.helvaran.rebate.editBankCardMsg.controller')
  .type('controller')
  .name('EditBankCardMsgController')
  .params(['Router', 'EditBankCardMsgService', 'RebateBankService', 'VumoMessageService'])
  .action((...services) => new EditBankCardMsgController(...services))
  .build()
