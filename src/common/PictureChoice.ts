import { injector } from '@/screen_framework/injector'
import { Live } from '@/screen_framework/scope'
import '@/vumo_framework/VumoMessageService'
import './Current'
import type { Picture } from './PictureService'
import './PictureService'
import { textsOf } from './text'

const MOST = 9

/** Pictures that the user adds to a form; `PictureCard` shows them. */
export class PictureChoice extends Live {
  pictures: Picture[] = []
  /** Under which number they have arrived. */
  private sent: { number: string; addresses: string } | null = null

  /** `mayAdd` says why not, where that cannot be done. */
  constructor(private readonly mayAdd = () => true) {
    super()
  }

  add() {
    if (!this.mayAdd()) return
    const free = MOST - this.pictures.length
    if (free > 0)
      return injector
        .get('PictureService')
        .chooseSeveral(free, (chosen) => this.pictures.push(...chosen.slice(0, MOST - this.pictures.length)))
    const content = textsOf('commonText')('enoughPictures', '最多只能上传{{count}}张图片', { count: MOST })
    injector.get('VumoMessageService').broadcast({ content })
  }
  remove(index: number) {
    this.pictures.splice(index, 1)
  }
  empty() {
    this.pictures = []
    this.sent = null
  }

  /**
   * Ends with the number by which the form names them, or with nothing when `upload` failed. Pictures that have
   * arrived are not sent once more.
   */
  async send(upload: (pictures: Picture[], number: string) => Promise<boolean>) {
    const addresses = JSON.stringify(this.pictures.map(({ address }) => address))
    if (this.sent?.addresses === addresses) return this.sent.number
    const number = `${injector.get('Current').patient.USER_ID}${Date.now()}`
    if (!(await upload([...this.pictures], number))) return undefined
    this.sent = { number, addresses }
    return number
  }
}
