import { LoadedList, LoadedRecord, type OnReply } from '@/common/LoadedRecord'
import { askAfresh } from '@/common/requests'
import { injector } from '@/screen_framework/injector'
import '@/vumo_framework/VumoListenerRegister'

type Ask<T> = (onReply: OnReply<T>, onError: () => void) => void

/**
 * For the constructor of a screen: what it shows, asked for again whenever the user comes back to it. What stands there
 * stays when nothing comes of that.
 */
export function revisited<T>(ask: Ask<T>, empty?: string) {
  return followVisits(new LoadedRecord<T>('person', ask, { empty }))
}
export function revisitedList<Row>(ask: Ask<Row[]>, empty?: string) {
  return followVisits(new LoadedList<Row>('person', ask, { empty }))
}

function followVisits<R extends { load(): void }>(record: R) {
  const action = () => askAfresh(() => record.load())
  injector.get('VumoListenerRegister').regist({ when: 'ENTER', direction: 'back', action })
  return record
}
