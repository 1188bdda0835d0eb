import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { CacheServiceBus } from '@/app/CacheServiceBus'
import type { Current } from '@/common/Current'
import type { Picture } from '@/common/PictureService'
import { parsed } from '@/common/text'
import { attempt } from '@/screen_framework/exception'
import type { ConsultParam, Illness } from './AddInformationService'

const { STORAGE_CACHE: KEYS } = CACHE_CONSTANTS
/** Of pictures only files of the phone are still there when the app starts again. */
const LASTING = /^(file|content):/

export interface Draft {
  illness: Illness
  isShared: boolean
  pictures: Picture[]
  /** Pictures were there that have to be chosen again. */
  hasLost?: boolean
}

/** An illness that somebody is writing to a doctor about, kept on the device while the form is out of sight: nobody else gets it. */
export class IllnessDraft {
  constructor(
    private readonly caches: CacheServiceBus,
    private readonly current: Current,
    private readonly doctor: Pick<ConsultParam, 'hospitalId' | 'doctorCode'>,
  ) {}

  keep({ illness, isShared, pictures }: Draft) {
    const values = {
      DISEASEINFO_OWNER: this.owner,
      DISEASEINFO_NAME: illness.name,
      DISEASEINFO_DESCRIPTION: illness.description,
      DISEASEINFO_HISTORY: illness.history,
      DISEASEINFO_CHOOSESHARE: isShared,
      DISEASEINFO_IMGLIST: pictures.length ? JSON.stringify(pictures.map(({ address }) => address)) : '',
    }
    // A full store must not keep anybody from reading on.
    attempt(() => {
      for (const [key, value] of Object.entries(values))
        this.store.set(KEYS[key as keyof typeof values], value)
    })
  }

  /** What the same patient of the same account had written to the same doctor; it is gone from the device then, whoever asks. */
  take(): Draft | null {
    const { store } = this
    const isOwn = store.get(KEYS.DISEASEINFO_OWNER) === this.owner
    const text = (key: string) => store.get<string>(key) ?? ''
    const addresses = parsed<string[]>(text(KEYS.DISEASEINFO_IMGLIST) || '[]') ?? []
    const lasting = addresses.filter((address) => LASTING.test(address))
    const draft = {
      illness: {
        name: text(KEYS.DISEASEINFO_NAME),
        description: text(KEYS.DISEASEINFO_DESCRIPTION),
        history: text(KEYS.DISEASEINFO_HISTORY),
      },
      isShared: store.get(KEYS.DISEASEINFO_CHOOSESHARE) !== false,
      pictures: lasting.map((address) => ({ address, src: address })),
      hasLost: lasting.length < addresses.length,
    }
    this.drop()
    return isOwn ? draft : null
  }

  drop() {
    for (const key of Object.keys(KEYS) as (keyof typeof KEYS)[])
      if (key.startsWith('DISEASEINFO_')) this.store.remove(KEYS[key])
  }

  private get store() {
    return this.caches.getStorageCache()
  }
  private get owner() {
    const { current, doctor } = this
    return [current.user.USER_ID, current.patient.USER_VS_ID, doctor.hospitalId, doctor.doctorCode].join(' ')
  }
}
