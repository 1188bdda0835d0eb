import type { OnDone, OnFail, Plugins } from '../src/screen_framework/plugins'

export interface ShellOptions {
  platform?: 'Android' | 'iOS'
  /** Plugins that this shell lacks. */
  without?: (keyof Plugins)[]
  scanText?: string
  /** 0: paid or shared; anything else is the code that the plugin fails with. */
  result?: number
  position?: { latitude: number; longitude: number; city: string }
}

/** What the app asked of the shell, oldest first: `scanning.scann` with its arguments. */
export type ShellCalls = [name: string, ...args: unknown[]][]

declare global {
  interface Window {
    shellCalls?: ShellCalls
  }
}

/**
 * A phone's shell for trials and tests. Browser tests hand the function itself to the page
 * (`page.addInitScript(fakeShell, { platform: 'iOS' })`), so it uses nothing from outside.
 */
export function fakeShell({
  platform = 'Android',
  without = [],
  scanText = '6901234567892',
  result = 0,
  position = { latitude: 39.9042, longitude: 116.4074, city: '北京市' },
}: ShellOptions = {}) {
  const calls: ShellCalls = (window.shellCalls = [])
  const tell = (name: string) => document.dispatchEvent(new Event(name))
  const note =
    (name: string) =>
    (...args: unknown[]) => {
      calls.push([name, ...args])
      console.info(`外壳 ${name}`, ...args)
    }
  /** An operation that answers, a little later, as plugins do. */
  const give =
    <Result>(name: string, value: Result) =>
    (onSuccess: OnDone<Result>, _onFail: OnFail, ...args: unknown[]) => {
      note(name)(...args)
      setTimeout(() => onSuccess(value), 50)
    }
  const settle =
    (name: string) =>
    (onSuccess: OnDone, onFail: OnFail, ...args: unknown[]) => {
      note(name)(...args)
      setTimeout(() => (result === 0 ? onSuccess('0') : onFail(result)), 50)
    }

  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="600" height="400"><path fill="#8fd0d6" d="M0 0h600v400H0z"/><circle cx="300" cy="200" r="120" fill="#fff6dc"/></svg>`
  const picture = `data:image/svg+xml,${encodeURIComponent(drawing)}`
  const files: Record<string, string> = JSON.parse(sessionStorage.getItem('shellFiles') ?? '{}')
  const profile = { unionid: 'demo-union', uid: 'demo-uid', name: '演示用户', iconurl: picture, gender: '女' }
  const isAndroid = platform === 'Android'
  const exit = { exitApp: note('exitApp') }

  const common: Plugins = {
    device: { platform, model: '演示手机', version: '12', uuid: 'demo-device' },
    splashscreen: { hide: note('splashscreen.hide') },
    pubplugin: { goHome: note('goHome'), openOutBrowser: ([address]) => window.open(address) },
    inAppBrowser: { open: (address) => window.open(address) },
    phonePlugin: { call: give('phonePlugin.call', undefined) },
    networkPlugin: { type: 'wifi', getInfo: give('networkPlugin.getInfo', { type: 'wifi' }) },
    cameraPlugin: { getPicture: give('cameraPlugin.getPicture', picture) },
    scanning: { scann: give('scanning.scann', scanText) },
    fileSystem: {
      write(onWrite, _onFail, { directory, name, data }) {
        files[`${directory}/${name}`] = data
        sessionStorage.setItem('shellFiles', JSON.stringify(files))
        setTimeout(onWrite, 50)
      },
      readAsText: (onLoadEnd, _onFail, path) =>
        setTimeout(() => onLoadEnd({ target: { result: files[path] ?? '' } }), 50),
      readAsDataURL: (onLoadEnd, _onFail, address) =>
        setTimeout(() => onLoadEnd({ target: { result: address } }), 50),
    },
    fileTransfer: {
      // The demo hospital takes the form but no file: the picture's name stands for it.
      upload(onSuccess, onFail, { server, fieldName, fileName, params }) {
        note('fileTransfer.upload')(server, fileName, params)
        const { searchParams } = new URL(server)
        const form = new URLSearchParams([...searchParams, [fieldName, fileName.slice(0, 40)]])
        for (const [name, value] of Object.entries(params)) form.set(name, String(value))
        fetch(server, { method: 'POST', body: form })
          .then((reply) => reply.text())
          .then((response) => onSuccess({ response }), onFail)
      },
    },
    push: {
      registered: true,
      userid: 'demo-push-user',
      appid: 'demo',
      channelid: 'demo-channel',
      init: note('push.init'),
      successFn: note('push.successFn'),
      message: note('push.message'),
      failureFn: note('push.failureFn'),
      getParams: give('push.getParams', { userid: 'demo-push-user', channelid: 'demo-channel' }),
    },
  }
  const own: Plugins = isAndroid
    ? {
        app: exit,
        imagePicker: { getPictures: give('imagePicker.getPictures', [picture, picture]) },
        bdlocation: {
          getCurrentPosition: give('bdlocation.getCurrentPosition', position),
          startNavigation: give('bdlocation.startNavigation', 'JSMap'),
        },
        vumoPay: {
          payForAndroid: (channel, onSuccess, onFail, order) =>
            settle('vumoPay.payForAndroid')(onSuccess, onFail, channel, order),
        },
        vumoShare: {
          share: (target, onSuccess, onFail, content) =>
            settle('vumoShare.share')(onSuccess, onFail, target, content),
        },
        umengSocial: {
          share: settle('umengSocial.share'),
          authorize: give('umengSocial.authorize', profile),
        },
        umengChannel: { getUMengChannel: give('umengChannel.getUMengChannel', 'demo') },
      }
    : {
        vumoApp: exit,
        vumoImagePicker: { getPictures: give('vumoImagePicker.getPictures', [picture, picture]) },
        map: {
          checkLocationServicesAuthorizationStatus: give('map.checkLocationServicesAuthorizationStatus', 1),
          getCityName: give('map.getCityName', position.city),
          getLatitudeAndLongtitude: give('map.getLatitudeAndLongtitude', {
            Latitude: position.latitude,
            Longtitude: position.longitude,
          }),
          getCityCode: give('map.getCityCode', '110000'),
          showSurroundingMap: give('map.showSurroundingMap', undefined),
          destorySurroundMapIOS: give('map.destorySurroundMapIOS', undefined),
          showMap: give('map.showMap', undefined),
        },
        vumoWXPay: { wxpay: settle('vumoWXPay.wxpay') },
        vumoAliPay: { alipay: settle('vumoAliPay.alipay') },
        vumoUPPay: { uppay: settle('vumoUPPay.uppay') },
        vumoWXShare: {
          wxshare: settle('vumoWXShare.wxshare'),
          wxhyshare: settle('vumoWXShare.wxhyshare'),
        },
        vumoTencentShare: { tencentshare: settle('vumoTencentShare.tencentshare') },
        vumoWeiboShare: { weiboshare: settle('vumoWeiboShare.weiboshare') },
        ThirdPartyLogin: {
          callQQFunction: give('ThirdPartyLogin.callQQFunction', JSON.stringify(profile)),
          callWeiXinFunction: give('ThirdPartyLogin.callWeiXinFunction', JSON.stringify(profile)),
          isTirdPartyPlatform: give('ThirdPartyLogin.isTirdPartyPlatform', {
            isInstallQQ: 'YES',
            isInstallWeiXin: 'YES',
          }),
        },
      }

  // The plugins come after the page, with the ready event.
  Object.assign(window, { nativeShell: true } satisfies Plugins)
  document.addEventListener('DOMContentLoaded', () => {
    const present = Object.entries({ ...common, ...own }).filter(
      ([name]) => !without.includes(name as keyof Plugins),
    )
    Object.assign(window, Object.fromEntries(present))
    tell('shellready')
  })
  // A keyboard has no back key of a phone.
  addEventListener('keydown', ({ key }) => key === 'Escape' && tell('shellback'))
}
