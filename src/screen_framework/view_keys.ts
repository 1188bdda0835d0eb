import type { InjectionKey } from 'vue'
import type { View } from './router'

/** The view that a part of the page belongs to. */
export const shownView: InjectionKey<View> = Symbol('view')
