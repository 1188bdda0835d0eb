import { LoadedRecord, type OnReply } from '@/common/LoadedRecord'
import { askAfresh } from '@/common/requests'
import { injector } from '@/screen_framework/injector'
import '@/vumo_framework/VumoListenerRegister'

/**
 * For the constructor of a screen: what it shows, asked for again whenever the user comes back to it. What stands there
 * stays when nothing comes of that.
 */
export function revisited<T>(ask: (onReply: OnReply<T>, onError: () => void) => void, empty?: string) {
  const record = new LoadedRecord<T>('person', ask, { empty })
  const action = () => askAfresh(() => record.load())
  injector.get('VumoListenerRegister').regist({ when: 'ENTER', direction: 'back', action })
  return record
}
