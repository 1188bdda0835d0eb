import { followPerson } from '@/common/follow_person'
import { LoadedRecord, type OnReply } from '@/common/LoadedRecord'
import { injector } from '@/screen_framework/injector'
import type { Scope } from '@/screen_framework/scope'
import '@/vumo_framework/VumoListenerRegister'
import '@/vumo_framework/VumoMessageService'

/**
 * For the constructor of a screen: what it shows, asked for again whenever the user comes back to it. What stands there
 * stays when the server refuses that.
 */
export function revisited<T>(
  screen: Scope,
  ask: (onReply: OnReply<T>, onError: () => void) => void,
  emptyText?: string,
) {
  const message = injector.get('VumoMessageService')
  let isShown = false
  const record = new LoadedRecord<T>(
    'todo',
    (onReply, onError) =>
      ask((reply) => {
        const counts = onReply(reply)
        if (counts && isShown && !reply.success) message.refused(reply, undefined, 2000)
        return counts
      }, onError),
    { empty: emptyText },
  )
  const load = () => {
    isShown = !!record.data
    record.load()
  }
  injector.get('VumoListenerRegister').regist({ when: 'ENTER', direction: 'back', action: load })
  followPerson(screen, { forget: () => record.clear(), load })
  return record
}
