/*
 * Opens a modal on a screen and closes it through the modal's own scope, so `hideModal` has to
 * climb from there to the stack of the opener.
 */
import { expect, test, vi } from 'vitest'
import { startTestApp } from '@/app/testing'

test('a modal can be closed by its own model, and with nothing open nothing happens', async () => {
  const app = startTestApp()
  const screen = await app.go('login')
  const views = app.get('VumoViewService')
  views.hideModal({ scope: screen })
  const modal = views.openModalFromUrl({ url: 'modules/business/login/index', scope: screen })
  await vi.waitFor(() => expect(modal.scope).toBeTruthy())
  views.hideModal({ scope: modal.scope! })
  expect([modal.isShown, screen._vumo_framwwork_modal]).toEqual([false, []])
})
