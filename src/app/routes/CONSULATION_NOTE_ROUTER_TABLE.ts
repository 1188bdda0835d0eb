import { routes } from './entry'

export const CONSULATION_NOTE_ROUTER_TABLE = routes('consulationnote', {
  consulationnote: { controller: 'ConsulationNoteController', file: 'index' },
  consulationnotedetail: { controller: 'ConsulationNoteDetailController', file: 'views/consulation_detail' },
  consulationnotereport: { controller: 'ConsulationNoteReportController', file: 'views/consulation_report' },
  uploadMaterial: { controller: 'UploadMaterialController', file: 'views/upload_material' },
})
