import { accountByPhone } from '@demo/world/accounts'
import { personOf } from '@demo/world/people'
import { startTestApp } from '@/app/testing'

/** The app with a patient who takes part in the patient groups. */
export async function startWithAccount() {
  const app = startTestApp({
    stored: { hospitalInfo: { id: '2101', provinceCode: '110000', cityCode: '110105' } },
  })
  // Who has a nickname is asked for none.
  personOf(accountByPhone('13800138000')!.record.USER_ID)!.userPetname = '晨光'
  app.get('LoginService').doLogin({ user: '13800138000', pwd: 'demo123' }, undefined)
  await app.pass()
  app.get('LoginService').getIMLoginInfo()
  await app.pass()
  const overlays = app.get('Overlays')
  return {
    app,
    toast: () => overlays.toast?.content,
    async answer(isOk: boolean) {
      overlays.closePopup(isOk)
      await app.pass()
    },
    shown: <S>() => app.router.shown?.scope as S,
  }
}
