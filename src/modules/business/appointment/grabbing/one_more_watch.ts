/*
 * Asks the server how the account stands for this kind of watch, then chooses in the reply's
 * callback between the setup page, a short message, the authentication page and a question that
 * leads to the proof. The proof comes before everything else: IS_EXIT and the setup count only
 * once AUTHENTICATION_SUCCESS is truthy.
 */
import '@/common/Current'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import type { Scope } from '@/screen_framework/scope'
import '@/vumo_framework/VumoMessageService'
import '../../center/AuthenticationService'
import './AddClinicManagementService'
import { kindOf, type RushRecord } from './rush_record'

/** Leads to the setup of a watch; first, where it is still to do, to the proof of the account's real name. */
export function watchOneMore(screen: Scope, DOCTOR_INFO: RushRecord, { isNew = false } = {}) {
  const { user } = injector.get('Current')
  const [router, message] = [injector.get('Router'), injector.get('VumoMessageService')]
  injector
    .get('AddClinicManagementService')
    .getUserRushNumber(
      user.USER_ID,
      kindOf(DOCTOR_INFO),
      ({ AUTHENTICATION_SUCCESS, AUTHENTICATION_MESSAGE, FLAG, IS_EXIT, MESSAGE }) => {
        if (AUTHENTICATION_SUCCESS) {
          // IS_EXIT stops only callers that pass isNew; for the others the setup page opens
          // whatever it holds.
          if (isNew && IS_EXIT) message.broadcast({ content: MESSAGE, duration: 3000 })
          else router.go('add_clinic_management_new', { DOCTOR_INFO })
          return
        }
        // Without an ID_NO there is no identity to hand to openFor, so the question is skipped.
        if (!user.ID_NO) return void router.go('account_authentication')
        const text = textsOf('commonText')
        const { NAME: OFTEN_NAME, ID_NO, PHONE_NUMBER: PHONE } = user
        // Runs only after a yes in the question below; a no leaves the account and the page as
        // they are.
        const prove = () =>
          injector
            .get('AuthenticationService')
            .openFor(screen, { OFTEN_NAME, ID_NO, PHONE, FLAG }, { AUTH_SOURCE: 1 })
        message.confirm({
          title: text('warmTipMsg', '温馨提示'),
          content: AUTHENTICATION_MESSAGE,
          okText: text('selectOk', '立即前往'),
          cancelText: text('selectCancel', '以后再说'),
          onSelect: (isOk) => isOk && prove(),
        })
      },
    )
}
