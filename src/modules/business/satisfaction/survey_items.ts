import type { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import type { SurveyContent, SurveyItem } from './Survey'

/** What the hospital asks: 1 of the hospital and 2 of the doctor after a visit, 3 of the doctor and 4 of the hospital after a stay. */
export function loadSurveyItems(
  http: HttpServiceBus,
  itemHospitalId: Code | undefined,
  itemType: 1 | 2 | 3 | 4,
  onReply: OnReply<SurveyContent>,
  onError?: () => void,
) {
  http.connect<null, { rows?: SurveyItem[] | null }>({
    url: '/satisfaction/action/HospitalSurveyActionC.jspx',
    params: { op: 'getSurveyItem', itemHospitalId, itemType },
    onSuccess({ success, message, rows }) {
      // A survey without questions could be sent, and would be the patient's only one.
      const items = Array.isArray(rows) ? rows : null
      onReply({ success: success && !!items, message, data: items?.length ? { items } : null })
    },
    onError,
  })
}
