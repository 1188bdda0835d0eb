import type { Code } from '@/common/records'

/**
 * What the screens that are still to come are opened with. With its screen each entry moves beside the controller. Where
 * there is a `messageId`, the record is loaded by it.
 */
declare module '@/screen_framework/states' {
  interface Opened {
    /** The physical examination to show; absent: all of them. */

    network_clinic_dl: { hospitalId?: string }
    /** The tab to open: joint consultations or remote pathology. */
    consulationnote: { consType?: 'MDT' | 'RPP' }

    /** A department whose attending doctors are offered, and what its follow-up looks a patient up by. */
    attending_doctor: { hospitalId?: string; deptCode?: string }
    select_patient_list: { registType?: Code; deptType?: Code; isChild?: Code }
    questionnaire_search: {
      /** 0 inpatient number, 1 outpatient number. */
      deptType?: Code
      clinicNo?: string
      hospitalizationNo?: string
      /** The page that a notice names, and its kind. */
      URL?: string
      zenthMsgType?: Code
    }

    /** Why the user may not write in a group, as the notice of it says. */
    disable_send_message: { disableSendMsgParams?: object }
    my_doctor_details: { doctorInfo?: object }
    /** The doctor to write to, and the visit that it is about. */
    doctorMessageBoard: { paramData?: object }
  }
}
