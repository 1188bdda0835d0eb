/*
 * Gives each kind of nurse entry its icon; the `Record` type makes a kind without one a compile
 * error.
 */
import type { Component } from 'vue'
import Accompany from '~icons/lucide/hand-heart'
import Visit from '~icons/lucide/house-heart'
import Consult from '~icons/lucide/message-circle-heart'
import type { NurseEntry } from './NurseService'

export const nurseIcons: Record<NurseEntry['kind'], Component> = {
  accompany: Accompany,
  consult: Consult,
  visit: Visit,
}
