import type { ObjectDirective } from 'vue'
import { injector } from '@/screen_framework/injector'
import '@/vumo_framework/directives/VumoOperationMonitorService'

type Services = Record<string, Record<string, (element: string, page: string, immediate: boolean) => void>>

/** Records each tap on an element under this code; with `.immediate` the record is sent at once. */
export const vumoOperationMonitorDirective: ObjectDirective<HTMLElement, string, 'immediate'> = {
  created(element, { value, modifiers, instance }) {
    const page = injector.get('Router').stateAround(instance)
    element.addEventListener('click', () => {
      const { monitorServiceName, monitorMethodName } = injector.get('VumoOperationMonitorService')
      const services = injector.get('AppScope') as unknown as Services
      services[monitorServiceName ?? '']?.[monitorMethodName ?? '']?.(value, page, !!modifiers.immediate)
    })
  },
}
