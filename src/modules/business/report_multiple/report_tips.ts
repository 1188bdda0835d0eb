import type { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { mask } from '@/common/mask'
import type { Code } from '@/common/records'
import { escapeMarkup, tappable, textsOf } from '@/common/text'

/** What a hospital offers, as a list of reports comes with it. */
export interface ReportOffer {
  /** 1: offered, 0: not. */
  EXAM_STATUS?: Code
  LAB_STATUS?: Code
  /** By which number it finds reports. */
  QUERY_TYPE?: Code
  /** 1: the patient has to be proved by a code first. */
  IS_SHOW_REPORT_MESSAGE_CHECK?: Code
}

interface FoundReports {
  message?: string
  offer: ReportOffer
  hasRows: boolean
  /** The card that was asked with, where that may be another than the current one. */
  cardNo?: string
}

/** Markup whose links call the screen: above the list, and in place of an empty one. */
export interface Tips {
  tips: string
  emptyText: string
}

/** How a hospital finds reports. */
export const BY_CARD = [1, 2]
export const BY_ID = 3
export const BY_PHONE = 4
export const BY_INPATIENT_NUMBER = 6

/** 1 only exams, 2 only lab tests, 3 both, 4 neither. */
function statusOf({ EXAM_STATUS, LAB_STATUS }: ReportOffer): 1 | 2 | 3 | 4 {
  const isLab = isCode(LAB_STATUS, 1)
  if (isCode(EXAM_STATUS, 1)) return isLab ? 3 : isCode(LAB_STATUS, 0) ? 1 : 4
  return isLab && isCode(EXAM_STATUS, 0) ? 2 : 4
}

const hospitalLink = () => tappable(textsOf('index_hosp')('afterLookInfo', '切换医院'), 'goToHospitalView()')

/** The sentence that leads to other hospitals. */
export const switchSentence = (lead: string) => escapeMarkup(lead) + hospitalLink()

function numberOf({ card, patient }: Current, offer: ReportOffer) {
  const hidden = '******'
  if (isCode(offer.QUERY_TYPE, ...BY_CARD))
    return card.CARD_NO && !isCode(card.CARD_TYPE, 0) ? card.CARD_NO : hidden
  if (isCode(offer.QUERY_TYPE, BY_ID)) return mask(patient.ID_NO, { stars: 11 })
  return isCode(offer.QUERY_TYPE, BY_PHONE) ? mask(patient.PHONE, { stars: 4 }) : hidden
}

/** Why a list is empty or holds only a part; `other` leads to other hospitals. Nothing when the server says nothing. */
export function tipsFor(found: FoundReports, current: Current, other: string): Tips | null {
  const { message, offer, hasRows } = found
  if (!message) return null
  const text = textsOf('index_hosp')
  const name = escapeMarkup(current.hospital.name)
  const nothing = (before: string, after: string) => (name ? before + name + after : '')
  switch (message.split('|')[0]) {
    case 'REALNAME':
      return {
        tips: `${text('preAuthInfo', '您还未完成实名认证，请')}${tappable(text('afterAuthInfo', '实名认证'), 'goToAuth()')}。${other}`,
        emptyText: nothing(text('preNoResult', '暂未从'), text('afterNoResult', '查取到检查检验结果记录')),
      }
    case 'REALNAMEING':
      return {
        tips: text('preRefreshInfo', '实名认证中，请稍后下拉刷新查看检查检验记录。') + other,
        emptyText: nothing(text('preNoFrom', '暂未从'), text('afterReportInfo', '查取到检查检验结果记录')),
      }
  }
  const byCard = isCode(offer.QUERY_TYPE, ...BY_CARD)
  return hasRows
    ? tipsAbove(offer, byCard, name, other)
    : { tips: '', emptyText: tipsInstead(found, byCard, name, other, current) }
}

const changeCard = (key = 'afterChange') =>
  tappable(textsOf('report_multiple')(key, '更改'), 'goToQueryByCard()')
const otherHospitals = () =>
  switchSentence(textsOf('index_hosp')('preLookInfo', '如需查看其他医院的检查检验单记录，请'))

function tipsAbove(offer: ReportOffer, byCard: boolean, name: string, other: string): Tips {
  const text = textsOf('report_multiple')
  const tips = () => {
    const refreshed = text('preHasRefreshText', '已成功为您刷新【')
    const tryCard = () => changeCard() + text('lastCardTryText', '就诊卡号试试看')
    switch (statusOf(offer)) {
      case 1:
        if (other)
          return (
            refreshed +
            name +
            text('midHosCantQueryClinicReport', '】的检查记录，该医院未开通门诊检验单查询功能。') +
            other
          )
        return byCard
          ? text(
              'refreshSuccessReportInfo',
              '已成功为您刷新该医院的检查记录，该医院未开通门诊检验单查询功能。若未查到相关记录，',
            ) + tryCard()
          : text('iPressEnd', '已成功为您刷新该医院的检查记录，该医院未开通门诊检验单查询功能')
      case 2:
        if (other)
          return (
            refreshed +
            name +
            text('midHasRefreshText', '】的检验记录，该医院未开通门诊检查单查询功能。') +
            other
          )
        return byCard
          ? text(
              'preSuccessRefreshTip',
              '已成功为您刷新该医院的检验记录，该医院未开通门诊检查单查询功能。若未查到相关记录，',
            ) + tryCard()
          : text('hasSuccessRefreshTextBig', '已成功为您刷新该医院的检验记录，该医院未开通门诊检查单查询功能')
      case 3:
        return other && refreshed + name + text('midTestReport', '】的检查检验记录。') + other
      case 4:
        return (
          text('preNewText', '【') +
          name +
          text('midHosText', '】暂未开通检查检验单查询功能。') +
          (other || otherHospitals())
        )
    }
  }
  const emptyText = statusOf(offer) === 4 ? text('noData', '暂无检查检验单记录') : ''
  return { tips: tips(), emptyText }
}

function tipsInstead(
  { offer, cardNo }: FoundReports,
  byCard: boolean,
  name: string,
  other: string,
  current: Current,
) {
  const text = textsOf('report_multiple')
  const status = statusOf(offer)
  if (status === 4) return text('nofunction', '该医院未开通检查检验单查询功能,') + (other || otherHospitals())
  const who = `${escapeMarkup(current.patient.OFTEN_NAME ?? '')}（${escapeMarkup((byCard && cardNo) || numberOf(current, offer))}）`
  const start = other
    ? text('preCome', '暂未从【') + name + text('midCome', '】查询到')
    : text('preQueryNoText', '暂未查询到')
  if (!byCard) {
    const result = {
      1: () => text('afterCloseQueryText', '的检查单结果，该医院未开通门诊检验单查询功能。'),
      2: () => text('heateThisWorld', '的检验单结果，该医院未开通门诊检查单查询功能。'),
      3: () => text('allReportTextRet', '的检查检验单结果。'),
    }
    return start + who + result[status]() + other
  }
  const result = other
    ? {
        1: () => text('midAfterText', '的检查单结果，该医院未开通门诊检验单查询功能。试试'),
        2: () => text('afterTestRet', '的检验单结果，该医院未开通门诊检查单查询功能。试试'),
        3: () => text('afterAllReport', '的检查检验单结果。试试'),
      }
    : {
        1: () => text('midQueryNoText', '的检查单结果，该医院未开通门诊检验单查询功能。您可以试试'),
        2: () => text('midTestFailTip', '的检验单结果，该医院未开通门诊检查单查询功能。您可以试试'),
        3: () => text('midTryAllReport', '的检查检验单结果。您可以试试'),
      }
  return start + who + result[status]() + changeCard() + text('lastTextCard', '就诊卡号。') + other
}
