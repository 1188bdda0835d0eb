import type { Component } from 'vue'
import Escort from '~icons/lucide/accessibility'
import Departments from '~icons/lucide/award'
import Inpatient from '~icons/lucide/bed'
import Hospital from '~icons/lucide/building-2'
import Schedule from '~icons/lucide/calendar-days'
import Booking from '~icons/lucide/calendar-plus'
import Stopped from '~icons/lucide/calendar-x-2'
import Reports from '~icons/lucide/clipboard-check'
import Card from '~icons/lucide/credit-card'
import Nurse from '~icons/lucide/hand-heart'
import CheckUp from '~icons/lucide/heart-pulse'
import Queue from '~icons/lucide/list-ordered'
import Plan from '~icons/lucide/map'
import Survey from '~icons/lucide/message-square-heart'
import Talk from '~icons/lucide/messages-square'
import News from '~icons/lucide/newspaper'
import Claim from '~icons/lucide/shield-plus'
import Rural from '~icons/lucide/sprout'
import Doctor from '~icons/lucide/stethoscope'
import Prices from '~icons/lucide/tags'
import Praise from '~icons/lucide/thumbs-up'
import Online from '~icons/lucide/video'
import Payment from '~icons/lucide/wallet'
import type { ElementCode } from './HOSPITAL_DATA'

/** What a module is about gives its tile the colour. */
type Tone = 'visit' | 'money' | 'result' | 'people' | 'place'

/** By the module's element code. */
export const moduleIcons: Record<ElementCode, [icon: Component, tone: Tone]> = {
  appointment: [Booking, 'visit'],
  queue: [Queue, 'visit'],
  schedule: [Schedule, 'visit'],
  clinicStopNotice: [Stopped, 'visit'],
  featuresDept: [Departments, 'visit'],
  clinicPayment: [Payment, 'money'],
  inpatientPaymentRecord: [Inpatient, 'money'],
  walletCardRecharge: [Card, 'money'],
  price: [Prices, 'money'],
  oneQuickClaim: [Claim, 'money'],
  ncmsFamialy: [Rural, 'money'],
  reportMultiple: [Reports, 'result'],
  medical: [CheckUp, 'result'],
  doctorConsult: [Doctor, 'people'],
  networkClinic: [Online, 'people'],
  interaction: [Talk, 'people'],
  homeWeb: [Nurse, 'people'],
  escortWeb: [Escort, 'people'],
  hospitalNavigation: [Plan, 'place'],
  hospitalIntroduce: [Hospital, 'place'],
  hospitalNotice: [News, 'place'],
  satisfactionHospitalList: [Praise, 'place'],
  service_satisfaction: [Survey, 'place'],
}
