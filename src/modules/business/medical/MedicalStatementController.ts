/*
 * Shows the conclusion text that the list screen handed over, for as long as the patient is the
 * same.
 */
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

declare module '@/screen_framework/states' {
  interface Opened {
    medical_statement: { MEDICAL_STATE: string; isOwn: () => boolean }
  }
}

/** The conclusion of a physical examination. */
export class MedicalStatementController extends Scope {
  private readonly opened

  constructor(router: Router) {
    super()
    this.opened = router.opened('medical_statement')
  }

  /**
   * Asks isOwn at each read, so the text turns empty after a change of patient, and also when the
   * screen was opened without parameters.
   */
  get MEDICAL_STATE() {
    return this.opened.isOwn?.() ? this.opened.MEDICAL_STATE : ''
  }
}

VumoModule()
  .group('vumo.helvaran.medical.statement.controller')
  .type('controller')
  .name('MedicalStatementController')
  .params(['Router'])
  .action((router) => new MedicalStatementController(router))
  .build()
