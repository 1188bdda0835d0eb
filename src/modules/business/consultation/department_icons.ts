import type { Component } from 'vue'
import Skin from '~icons/healthicons/body-outline'
import Ears from '~icons/healthicons/ear-nose-throat-outline'
import Eyes from '~icons/healthicons/eye-outline'
import Birth from '~icons/healthicons/fetus-outline'
import Surgery from '~icons/healthicons/general-surgery-outline'
import Women from '~icons/healthicons/gynecology-outline'
import Other from '~icons/healthicons/health-outline'
import Herbs from '~icons/healthicons/medicine-mortar-outline'
import Tumours from '~icons/healthicons/oncology-outline'
import Bones from '~icons/healthicons/orthopaedics-outline'
import Children from '~icons/healthicons/pediatrics-outline'
import Therapy from '~icons/healthicons/physical-therapy-outline'
import Mind from '~icons/healthicons/psychology-outline'
import Pictures from '~icons/healthicons/radiology-outline'
import Internal from '~icons/healthicons/stethoscope-outline'
import Anaesthesia from '~icons/healthicons/syringe-outline'
import Teeth from '~icons/healthicons/tooth-outline'
import Infections from '~icons/healthicons/virus-outline'

/** Pictures of the consultation departments, by their codes. */
export const departmentIcons: Record<string, Component> = {
  1: Internal,
  2: Surgery,
  3: Bones,
  4: Women,
  5: Children,
  6: Eyes,
  7: Ears,
  8: Teeth,
  9: Skin,
  10: Tumours,
  11: Anaesthesia,
  12: Pictures,
  13: Herbs,
  14: Mind,
  15: Birth,
  17: Therapy,
  18: Infections,
  19: Other,
}
