import { injector } from '@/screen_framework/injector'
import { Live } from '@/screen_framework/scope'
import '@/vumo_framework/VumoMessageService'
import type { Picture } from './PictureService'
import './PictureService'
import { textsOf } from './text'

const MOST = 9

/** Pictures that the user adds to a form; `PictureGrid` shows them. */
export class PictureChoice extends Live {
  pictures: Picture[] = []

  add() {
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
}
