import { afterEach, expect, it, vi } from 'vitest'
import type { OnDone, ReadEvent } from '@/screen_framework/plugins'
import { ThirdPartyAuthService } from './ThirdPartyAuthService'
import { VumoFileService } from './VumoFileService'
import { VumoNetworkService } from './VumoNetworkService'
import { VumoPayService } from './VumoPayService'
import { VumoShareService } from './VumoShareService'
import { fileNameOf } from './VumoUploadFileService'

afterEach(() => vi.unstubAllGlobals())
const on = (platform: 'Android' | 'iOS') => vi.stubGlobal('device', { platform })
const ignore = () => {}

it('takes a page element for no plugin', () => {
  const element = Object.assign(document.createElement('div'), { id: 'networkPlugin' })
  document.body.append(element)
  expect(new VumoNetworkService().isNetConnected()).toBe(false)
  element.remove()
})

it('reads pictures one after another, each call its own', async () => {
  vi.stubGlobal('fileSystem', {
    readAsDataURL(onLoadEnd: OnDone<ReadEvent>, onFail: OnDone<void>, address: string) {
      setTimeout(() => (address === 'bad' ? onFail() : onLoadEnd({ target: { result: `data:${address}` } })))
    },
  })
  const files = new VumoFileService()
  const read = (addresses: string[]) =>
    new Promise((resolve) =>
      files.readMutilImgs(
        (all) => resolve({ all }),
        (some) => resolve({ some }),
        addresses,
      ),
    )
  expect(await Promise.all([read(['1', '2']), read(['3', 'bad', '4']), read(['5'])])).toEqual([
    { all: ['data:1', 'data:2'] },
    { some: ['data:3'] },
    { all: ['data:5'] },
  ])
})

it('names an uploaded file', () => {
  const names = ['file:///a/IMG_1.jpg', 'file:///a/IMG_1.jpg?17'].map(fileNameOf)
  expect(names).toEqual(['IMG_1.jpg', '17.jpg'])
})

it('hands payments and shares to the plugin of the platform', () => {
  const [payForAndroid, alipay, weibo, social, circle] = Array.from({ length: 5 }, () => vi.fn())
  vi.stubGlobal('vumoPay', { payForAndroid })
  vi.stubGlobal('vumoAliPay', { alipay })
  vi.stubGlobal('vumoShare', { share: weibo })
  vi.stubGlobal('umengSocial', { share: social })
  vi.stubGlobal('vumoWXShare', { wxshare: circle })
  const content = ['url', 'title', 'text', 'picture', '']
  for (const platform of ['Android', 'iOS'] as const) {
    on(platform)
    for (const channel of ['alipay', 'bocom']) new VumoPayService().pay(channel, ignore, ignore, ['order'])
    for (const target of ['sinashare', 'WeiXinCircle'] as const)
      new VumoShareService().share(target, ignore, ignore, content)
  }
  expect(payForAndroid.mock.calls.map(([channel]) => channel)).toEqual(['alipay', 'bocom'])
  expect(alipay).toHaveBeenCalledExactlyOnceWith(ignore, ignore, ['order'])
  expect(weibo).toHaveBeenCalledExactlyOnceWith('weiboshare', ignore, ignore, content)
  expect(social).toHaveBeenCalledExactlyOnceWith(ignore, ignore, ['WeiXinCircle', ...content.slice(0, 4)])
  expect(circle).toHaveBeenCalledExactlyOnceWith(ignore, ignore, content)
})

it.each([
  ['Android', 'WeiXin', { gender: '男' }, 0],
  ['Android', 'QQ', { gender: '' }, 2],
  ['iOS', 'QQ', '{"gender":"女"}', 1],
  ['iOS', 'WeiXin', '{"gender":"男"}', undefined],
] as const)('reads the profile that an account on %s of %s has', (platform, kind, info, sex) => {
  on(platform)
  const user = new ThirdPartyAuthService().formatPlatformUserInfo(kind, info)
  expect(user).toMatchObject({ platform: kind })
  expect(user?.sex).toBe(sex)
})
