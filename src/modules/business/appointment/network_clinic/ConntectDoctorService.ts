/*
 * Sends a doctor one instant message for each visit, saying whether the patient wants medicine,
 * examinations or both, and reports when it has gone through. A visit is in `open` from the
 * sending until its sendMsgDone broadcast, a failure or the time limit, and moves to `told` only
 * on success. Both sets live as long as the service, so different callers share them.
 */
import { isDataBlank } from '@/common/identity'
import { isCode } from '@/common/flags'
import { IMDispatch } from '@/modules/business/patients_group/im/IMDispatch'
import { CARD, customTag } from '@/modules/business/patients_group/im/records'
import { needAccount } from '@/modules/business/patients_group/account'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoBroadcastService } from '@/vumo_framework/VumoBroadcastService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { OnlineClinicDetail } from './online_visit'

/** So long a message may take. */
const PATIENCE = 60_000

/** What a request covers: medicine, examinations or both. */
function servicesOf({ SERVICE_TYPE, DRUG_LIST, EXAM_TEST_ITEMS }: OnlineClinicDetail) {
  const [hasMedicine, hasExams] = [!isDataBlank(DRUG_LIST), !isDataBlank(EXAM_TEST_ITEMS)]
  // Number(null) is 0, so a missing type has to be ruled out first, or it would count as both.
  const isBoth = SERVICE_TYPE !== undefined && SERVICE_TYPE !== null && Number(SERVICE_TYPE) === 0
  if (isBoth || (hasMedicine && hasExams)) return { buyMedicine: true, inspection: true }
  // Type 1 means examinations even if only DRUG_LIST is filled. Without a type the lists decide:
  // only EXAM_TEST_ITEMS gives inspection, and two blank lists give buyMedicine.
  return !isCode(SERVICE_TYPE, 1) && !hasExams ? { buyMedicine: true } : { inspection: true }
}

/** Tells doctors by instant message of what patients ask them for. */
export class ConntectDoctorService {
  /** Visits whose message is on its way. */
  private readonly open = new Set<string>()
  /** Visits whose doctor has it, though the hospital may not know that yet. */
  private readonly told = new Set<string>()

  constructor(
    private readonly dispatch: IMDispatch,
    private readonly broadcasts: VumoBroadcastService,
    private readonly appScope: AppScope,
  ) {}

  /** `onArrived` once the doctor's side has it. */
  sendImMsg(REG_ID: string, record: OnlineClinicDetail, onArrived: () => void) {
    const { doctorYxUser: to, DOCTOR_NAME: userName, PATIENT_NAME: visitName, HOSPIAL_PHOTO } = record
    // A visit that was told before is not sent again, but the caller still gets its answer, so it
    // can go on to inform the hospital.
    if (this.told.has(REG_ID)) return onArrived()
    // Nothing is reported in these cases: without doctorYxUser there is nobody to write to, and a
    // second call during a sending does not have its onArrived kept.
    if (!to || this.open.has(REG_ID)) return
    this.open.add(REG_ID)
    // Names `timer` and `stop` before they are declared, which works because it is first called
    // after both are set. Every ending must pass through here, or the visit would stay in `open`
    // and block later attempts.
    const end = () => {
      clearTimeout(timer)
      stop()
      this.open.delete(REG_ID)
    }
    const timer = setTimeout(end, PATIENCE)
    // Registered before the message is sent, so that a quick answer is not missed.
    const stop = this.broadcasts.doRegister(this.appScope, 'sendMsgDone', (message) => {
      // The broadcast also tells of other messages; only a custom one with this visit's id counts.
      if (message.type !== 'custom' || message.attach?.scRecordId !== REG_ID) return
      end()
      // A failed message has left `open` without entering `told`, so the next call tries again.
      if (message.errorCode) return
      this.told.add(REG_ID)
      onArrived()
    })
    needAccount()
    this.dispatch.sendCustomMessage(
      {
        type: 'custom',
        scene: 0,
        to,
        pushContent: '购药开单消息',
        attach: {
          userName,
          scMsgType: CARD.APPLICATION,
          scRecordId: REG_ID,
          visitName,
          hospitalLogo: HOSPIAL_PHOTO,
          ...servicesOf(record),
        },
        remoteExtension: { ver: '0.0', type: customTag(CARD.APPLICATION) },
      },
      undefined,
      end,
    )
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ConntectDoctorService: ConntectDoctorService
  }
}

// The names in params must keep the order of the constructor's parameters, since action spreads
// them into it.
VumoModule()
  .group('vumo.helvaran.appointment.connect_doctor.service')
  .type('service')
  .name('ConntectDoctorService')
  .params(['IMDispatch', 'VumoBroadcastService', 'AppScope'])
  .action((...services) => new ConntectDoctorService(...services))
  .build()
