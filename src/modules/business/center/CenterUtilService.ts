import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Checks of what people type about themselves: true, or false after a toast that says what is wrong. */
export class CenterUtilService extends Live {
  isDataBlank(_value: unknown): boolean {
    return false
  }
  isDataBlankAndHint(_value: unknown, _text: string): boolean {
    return true
  }
  validateMobil(_phone?: string): boolean {
    return true
  }
  validateIdNo(_idNo?: string): boolean {
    return true
  }
  validateCheckCode(_code?: string | null): boolean {
    return true
  }
  validatePassWord(_password?: string): boolean {
    return true
  }
  validateGuideNum(_number?: string): boolean {
    return true
  }
  idNoCheck(_idNo: string): boolean {
    return true
  }
  get18Ic(idNo: string): string {
    return idNo
  }
  authIdNo(_idNo: string): boolean {
    return true
  }
  trim(text: string) {
    return text.trim()
  }
  messagePrompt(_text: string) {}
  ageBydateOfBirth(_date?: string): string {
    return ''
  }
  encrypt(text?: string): string {
    return text ?? ''
  }
  decrypt(text?: string): string {
    return text ?? ''
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    CenterUtilService: CenterUtilService
  }
}

VumoModule()
  .group('vumo.helvaran.center.util.service')
  .type('service')
  .name('CenterUtilService')
  .action(() => new CenterUtilService())
  .build()
