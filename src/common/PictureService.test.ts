import { afterEach, expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { OnDone, PictureOptions } from '@/screen_framework/plugins'
import * as pictureFiles from './picture_files'
import './PictureService'

// Both calls are needed, as globals and spies are undone separately. An `imagePicker` and `device`
// left behind would lead the refusal tests to the plugin instead of the file input.
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

// The choice is an index into camera, album: 1 on Android gives `savedAlbum` without editing, on
// iOS `library` with it. -1 is a cancelled sheet, after which neither plugin nor callback may be
// called.
it.each([
  ['Android', 0, { sourceType: 'camera', allowEdit: true, encodingType: 'jpeg' }],
  ['Android', 1, { sourceType: 'savedAlbum', allowEdit: false, encodingType: 'jpeg' }],
  ['iOS', 1, { sourceType: 'library', allowEdit: true, saveToPhotoAlbum: true }],
  ['iOS', -1, undefined],
])('on %s choice %i asks the camera plugin for %j', async (platform, choice, expected) => {
  const app = startTestApp()
  const asked: PictureOptions[] = []
  const getPicture = (onSuccess: OnDone<string>, _: unknown, options: PictureOptions) => {
    asked.push(options)
    onSuccess('file:///1.jpg')
  }
  vi.stubGlobal('device', { platform })
  vi.stubGlobal('cameraPlugin', { getPicture })
  const onChosen = vi.fn()
  app.get('PictureService').choose(onChosen)
  app.get('Overlays').closeSheet(choice)
  expect(asked).toEqual(expected ? [expect.objectContaining(expected)] : [])
  expect(onChosen).toHaveBeenCalledTimes(asked.length)
})

it('gives several pictures of the album', () => {
  const app = startTestApp()
  vi.stubGlobal('device', { platform: 'Android' })
  const getPictures = vi.fn((onSuccess: OnDone<string[]>) => onSuccess(['1.jpg', '2.jpg']))
  vi.stubGlobal('imagePicker', { getPictures })
  const onChosen = vi.fn()
  app.get('PictureService').chooseSeveral(9, onChosen)
  // The options are looked for among all arguments of the call, since the callbacks come with
  // them.
  expect(getPictures.mock.calls[0]).toContainEqual({ maximumImagesCount: 9, quality: 50 })
  expect(onChosen.mock.calls[0][0]).toEqual(['1.jpg', '2.jpg'].map((address) => ({ address, src: address })))
})

// Without `needsFiles` the local id serves as address and, as this user agent names no iPhone, as
// `src` too. With it the file input is used: the object URL becomes the address, the shrunk data
// only the preview.
it.each([
  [false, { address: 'local-1', src: 'local-1', isInMessagingApp: true }],
  [true, { address: 'blob:1', src: 'data:' }],
])('in the messaging app, with a server that needs files: %s', async (needsFiles, picture) => {
  const app = startTestApp()
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('MicroMessenger')
  vi.stubGlobal('messagingPage', {
    config: () => {},
    ready: (action: () => void) => action(),
    chooseImage: ({ success }: { success: (result: object) => void }) => success({ localIds: ['local-1'] }),
  })
  vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:1')
  vi.spyOn(pictureFiles, 'shrink').mockResolvedValue('data:')
  // No file dialog opens here, so the click itself puts a file on the input and reports the
  // change.
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (this: HTMLInputElement) {
    Object.defineProperty(this, 'files', { value: [new File(['x'], '1.jpg', { type: 'image/jpeg' })] })
    this.onchange?.(new Event('change'))
  })
  const onChosen = vi.fn()
  app.get('PictureService').chooseSeveral(9, onChosen, { needsFiles })
  await app.pass()
  // One call with one argument, a list of one picture.
  expect(onChosen.mock.calls).toEqual([[[picture]]])
})

// Both names fail the check of the ending; the type then decides the words: `image/gif` is a
// picture in the wrong format, `application/pdf` none at all.
it.each([
  ['scan.gif', 'image/gif', '图片格式不正确！'],
  ['report.pdf', 'application/pdf', '文件必须为图片！'],
])('refuses %s', (name, type, complaint) => {
  const app = startTestApp()
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (this: HTMLInputElement) {
    // iPhones hand over a JPEG in place of their own format only where these are asked for.
    expect(this.accept).toBe('image/jpeg,image/png,image/bmp')
    Object.defineProperty(this, 'files', { value: [new File(['x'], name, { type })] })
    this.onchange?.(new Event('change'))
  })
  const onChosen = vi.fn()
  app.get('PictureService').chooseSeveral(9, onChosen)
  expect(app.get('Overlays').toast?.content).toBe(complaint)
  expect(onChosen).not.toHaveBeenCalled()
})
