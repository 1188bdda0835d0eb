/*
 * Asks the server for a patient's prescriptions and for the sheet of a single one, both at the
 * same address and told apart by `op`. The list's reply is handed on whole, so its caller deals
 * with refusals, while the sheet's caller gets the bare data. Two helpers turn the codes on a
 * sheet into its printed headings.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

const RECIPES = '/myrecipe/action/MyRecipeActionC.jspx'

/** A prescription in the list. */
export interface PrescriptionRow {
  /**
   * Sent together with `HOSPITAL_CODE` to fetch the sheet.
   */
  PRESCRIPTION_NO?: string
  HOSPITAL_CODE?: string
  HOSPITAL_NAME?: string
  PATIENT_NAME?: string
  /** 1 male. */
  GENDER?: Code
  PRESCRIPTION_DATE?: string
  DIAGNOSIS?: string
  /** 1: it can be read; else `VIEW_TIP` says why not. */
  IS_VIEW?: Code
  VIEW_TIP?: string
}

interface Drug {
  DRUG_NAME?: string
  SPEC?: string
  AMOUNT?: Code
  UNITS?: string
  /** How it is taken. */
  USAGE?: string
}

export interface PrescriptionSheet {
  /** "0" medicines, "1" herbs; other kinds by their name. */
  PRESCRIPTION_TYPE?: string
  /** "J" emergency, "E" for children. */
  RECIPE_FLAG?: string
  HOSPITAL_NAME?: string
  PATIENT_NAME?: string
  GENDER?: Code
  AGE?: string
  WEIGHT?: string
  PHONE_NUMBER?: string
  ADDRESS?: string
  DIAGNOSIS?: string
  PAST_HISTORY?: string
  PRESCRIPTION_DATE?: string
  DETAILS_OBJ?: Drug[]
  VERIFY?: string
  ASSIGN?: string
  TOTAL_PRICE?: Code
  DOCTOR_NAME?: string
  DOCTOR_SIGN_PATH?: string
}

/**
 * The keys 0 and 1 are strings at run time, so "0" finds its name. An unlisted type is shown as it
 * came, and a missing one gives an empty string.
 */
export const sheetName = ({ PRESCRIPTION_TYPE = '' }: PrescriptionSheet) =>
  ({ 0: '西成药处方笺', 1: '中草药处方笺' })[PRESCRIPTION_TYPE] ?? PRESCRIPTION_TYPE
/**
 * Unlike the name above, an unknown or missing flag is not shown itself but counts as an ordinary
 * prescription.
 */
export const recipeKind = ({ RECIPE_FLAG = '' }: PrescriptionSheet) =>
  ({ J: '急诊处方', E: '儿科处方' })[RECIPE_FLAG] ?? '普通处方'

/** What doctors have prescribed, found by a patient's phone and name. */
export class MyPrescriptionsService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  getPrescriptionList(
    { phoneNum, patientName }: { phoneNum?: string; patientName?: string },
    onReply: (reply: ServerResult<{ list?: PrescriptionRow[] } | null>) => void,
    onError: () => void,
  ) {
    // No `refusal` is chosen here: the caller reads `success` and `message` from the reply.
    this.http.connect<{ list?: PrescriptionRow[] } | null>({
      url: RECIPES,
      params: { op: 'queryMyRecipeList', phoneNum, patientName },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }

  getPresitionDetail(
    prescriptionNo: string | undefined,
    hospitalCode: string | undefined,
    onSheet: (sheet: PrescriptionSheet) => void,
  ) {
    this.http.connect<PrescriptionSheet | null>({
      url: RECIPES,
      params: { op: 'queryRecipeDetailInfo', prescriptionNo, hospitalCode },
      refusal: 'TOAST',
      // Null data becomes an empty sheet, so the caller gets an object whose fields are all
      // undefined instead of null.
      onSuccess: ({ data }) => onSheet(data ?? {}),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MyPrescriptionsService: MyPrescriptionsService
  }
}

// The names in `params` must stand in the order of the constructor's parameters.
VumoModule()
  .group('vumo.helvaran.my.prescription.service')
  .type('service')
  .name('MyPrescriptionsService')
  .params(['HttpServiceBus'])
  .action((...services) => new MyPrescriptionsService(...services))
  .build()
