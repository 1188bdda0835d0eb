/*
 * Keeps the photos of one claim step in memory, while the subclass decides in next() whether their
 * number is enough.
 */
import { followPerson } from '@/common/follow_person'
import { type Picture, PictureService } from '@/common/PictureService'
import { Scope } from '@/screen_framework/scope'

/** A step for which papers are photographed. The photos stay on this screen. */
export abstract class ClaimPhotos extends Scope {
  photos: Picture[] = []

  constructor(private readonly pictures: PictureService) {
    super()
    // Papers of one patient must not count for another, so a change of person empties the list.
    followPerson({ forget: () => (this.photos = []) })
  }

  add() {
    const take = this.whileShown((photo: Picture) => this.photos.push(photo))
    this.pictures.choose(take, { quality: 40, targetWidth: 900, targetHeight: 1200 })
  }
  remove(index: number) {
    this.photos.splice(index, 1)
  }

  abstract next(): void
}
