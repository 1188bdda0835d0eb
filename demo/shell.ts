import type { Device, OnDone, OnFail, PictureOptions, Plugins } from '../src/screen_framework/plugins'

interface ShellOptions {
  /** "Android" or "iOS"; "WeChat" for the messaging app's browser, which has only its own interface. */
  platform?: string
  /** Plugins that this shell lacks. */
  without?: string[]
  /**
   * The text that both scanners give, scanning.scann on phones and scanQRCode in the messaging
   * app.
   */
  scanText?: string
  /** Of payments and shares: 0 for done, else the code that they fail with. Without it people choose how they pay. */
  result?: number
  /**
   * Android gets it as one object; iOS gets city and coordinates from separate calls.
   */
  position?: { latitude: number; longitude: number; city: string }
}

/**
 * The import makes this a module, so Window can be extended only from inside a global declaration.
 */
declare global {
  interface Window {
    /** What the app asked of the shell, oldest first: "scanning.scann" and the arguments. */
    shellCalls?: [name: string, ...args: unknown[]][]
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
  result,
  position = { latitude: 39.9042, longitude: 116.4074, city: '北京市' },
}: ShellOptions = {}) {
  /** Plugins answer a little later. */
  const give =
    <Result>(value: Result) =>
    (onSuccess: OnDone<Result>) =>
      void setTimeout(() => onSuccess(value), 50)
  // A missing result counts as done here, just like 0: a share then succeeds with '0', while a
  // result of -2 ends in onFail(-2).
  const settle = (onSuccess: OnDone, onFail: OnFail) =>
    void setTimeout(() => (result ? onFail(result) : onSuccess('0')), 50)
  /** The payment app: it lies over this one until somebody has chosen. Who leaves it gets no answer. */
  const takeMoney = (onSuccess: OnDone, onFail: OnFail, tradeNo: unknown) => {
    // Compared with undefined because 0 is an answer too: it has to settle the payment without
    // opening the till.
    if (result !== undefined) return settle(onSuccess, onFail)
    const app = document.createElement('iframe')
    app.src = `/demo/payments/till?sheet&TRADE_NO=${tradeNo}`
    app.style.cssText =
      'position: fixed; inset: 0; z-index: 9999; width: 100%; height: 100%; border: 0; background: #fff'
    // The function has a name so that it can remove itself once the till has spoken.
    addEventListener('message', function hear({ source, data }) {
      // Messages from other windows leave the till open and the listener in place. This test must
      // precede app.remove(), after which contentWindow is null.
      if (source !== app.contentWindow) return
      removeEventListener('message', hear)
      app.remove()
      // Any other message, such as one for leaving, calls neither callback, yet the till still
      // closes and the app still hears shellresume, after the callback if there was one.
      if (data === 'paid') onSuccess('0')
      if (data === 'failed') onFail(-1)
      document.dispatchEvent(new Event('shellresume'))
    })
    document.body.append(app)
  }
  // The iOS plugins take their arguments in this order, with the trade number as the first element
  // of the order.
  const pay = (onSuccess: OnDone, onFail: OnFail, order: unknown) =>
    takeMoney(onSuccess, onFail, (order as string[])[0])
  const ignore = () => {}

  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="600" height="400"><path fill="#8fd0d6" d="M0 0h600v400H0z"/><circle cx="300" cy="200" r="120" fill="#fff6dc"/></svg>`
  // Encoding is needed because a bare # in the colours would start the fragment of the data
  // address and cut the drawing off.
  const picture = `data:image/svg+xml,${encodeURIComponent(drawing)}`
  /** What the camera sees: a card on a table. */
  function takePhoto({ targetWidth = 1200, targetHeight = 900 }: PictureOptions) {
    const canvas = document.createElement('canvas')
    // The size has to be set before the scale below, since changing a canvas's size resets its
    // context.
    Object.assign(canvas, { width: targetWidth, height: targetHeight })
    const context = canvas.getContext('2d')!
    // Everything is drawn on a plane of 1200 by 900. A target of 600 by 450 halves both axes;
    // another ratio stretches the picture.
    context.scale(targetWidth / 1200, targetHeight / 900)
    const draw = (colour: string, ...place: [number, number, number, number]) => {
      context.fillStyle = colour
      context.fillRect(...place)
    }
    draw('#8a6f55', 0, 0, 1200, 900)
    // Stripes 4 wide, one every 7, as wood grain. Their lightness rises by one each time, from 38%
    // at x = 0 to 39% at 7 and 40% at 14, and starts over after nine stripes.
    for (let x = 0; x < 1200; x += 7) draw(`hsl(28, 24%, ${38 + ((x * 13) % 9)}%)`, x, 0, 4, 900)
    draw('#dfeaf2', 60, 110, 1080, 680)
    draw('#b9c6d0', 800, 230, 260, 330)
    context.fillStyle = '#22303a'
    context.font = '44px sans-serif'
    const lines = [
      '姓名  演示用户',
      '性别  女    民族  汉',
      '住址  演示市样本路1号',
      '公民身份号码  999001********0000',
    ]
    // Baselines fall at 230, 380, 530 and 680, all within the card, which reaches from 110 to 790.
    lines.forEach((line, row) => context.fillText(line, 120, 230 + row * 150))
    return canvas.toDataURL('image/jpeg', 0.7)
  }
  const profile = { unionid: 'demo-union', uid: 'demo-uid', name: '演示用户', iconurl: picture, gender: '女' }
  // Files written earlier in this tab survive a reload; a new tab session starts with none.
  const files: Record<string, string> = JSON.parse(sessionStorage.getItem('shellFiles') ?? '{}')

  const common: Plugins = {
    device: {
      platform: platform as Device['platform'],
      model: '演示手机',
      version: '12',
      uuid: 'demo-device',
    },
    splashscreen: { hide: ignore },
    pubplugin: { goHome: ignore, openOutBrowser: ([address]) => void open(address) },
    inAppBrowser: { open: (address) => void open(address) },
    phonePlugin: { call: give(undefined) },
    networkPlugin: { type: 'wifi', getInfo: give({ type: 'wifi' }) },
    cameraPlugin: {
      // The photo is drawn at the moment of the call; only its delivery waits.
      getPicture: (onSuccess, _onFail, options) => give(takePhoto(options))(onSuccess),
    },
    scanning: { scann: give(scanText) },
    TyRtc: { login: give(undefined), logout: give(undefined), video: give(undefined) },
    fileSystem: {
      write(onWrite, _onFail, { directory, name, data }) {
        // The key is directory and name joined by a slash, and readAsText must ask for exactly
        // that path. The whole map is stored again with each write.
        files[`${directory}/${name}`] = data
        sessionStorage.setItem('shellFiles', JSON.stringify(files))
        give(undefined)(onWrite)
      },
      // An unknown path gives an empty text through onLoadEnd; the failure callback is not used.
      readAsText: (onLoadEnd, _onFail, path) => give({ target: { result: files[path] ?? '' } })(onLoadEnd),
      // Hands the address back unread, which suits the pictures made here, as they are data
      // addresses already.
      readAsDataURL: (onLoadEnd, _onFail, address) => give({ target: { result: address } })(onLoadEnd),
    },
    fileTransfer: {
      async upload(onSuccess, onFail, { address, server, fieldName, fileName, params }) {
        try {
          // The parameters go in first, so the file wins if one of them has the same field name. A
          // reply with an error status still counts as success, because fetch rejects only when no
          // response comes; the caller has to read the text.
          const form = new FormData()
          for (const [name, value] of Object.entries(params)) form.set(name, String(value))
          const file = await (await fetch(address)).blob()
          // Pictures made up here have no name, only data.
          form.set(fieldName, file, fileName.slice(0, 40))
          const reply = await fetch(server, { method: 'POST', body: form })
          onSuccess({ response: await reply.text() })
        } catch (error) {
          onFail(error)
        }
      },
    },
    push: {
      registered: true,
      userid: 'demo-push-user',
      appid: 'demo',
      channelid: 'demo-channel',
      init: ignore,
      successFn: ignore,
      message: ignore,
      failureFn: ignore,
      getParams: give({ userid: 'demo-push-user', channelid: 'demo-channel' }),
    },
  }
  // Here the payment and share plugins take a channel or target ahead of the callbacks, which is
  // dropped before pay or settle runs.
  const android: Plugins = {
    app: { exitApp: ignore },
    imagePicker: { getPictures: give([picture, picture]) },
    bdlocation: { getCurrentPosition: give(position), startNavigation: give('JSMap') },
    vumoPay: { payForAndroid: (_channel, onSuccess, onFail, order) => pay(onSuccess, onFail, order) },
    vumoShare: { share: (_target, onSuccess, onFail) => settle(onSuccess, onFail) },
    umengSocial: { share: settle, authorize: give(profile) },
    umengChannel: { getUMengChannel: give('demo') },
  }
  // The same abilities under other names and shapes: the profile, for one, comes as JSON text
  // where Android gives an object.
  const iOS: Plugins = {
    vumoApp: { exitApp: ignore },
    vumoImagePicker: { getPictures: give([picture, picture]) },
    map: {
      checkLocationServicesAuthorizationStatus: give(1),
      getCityName: give(position.city),
      getLatitudeAndLongtitude: give({ Latitude: position.latitude, Longtitude: position.longitude }),
      getCityCode: give({ city: position.city, district: '朝阳区' }),
      showSurroundingMap: ignore,
      destorySurroundMapIOS: ignore,
      showMap: ignore,
    },
    vumoWXPay: { wxpay: pay },
    vumoAliPay: { alipay: pay },
    vumoUPPay: { uppay: pay },
    vumoWXShare: { wxshare: settle, wxhyshare: settle },
    vumoTencentShare: { tencentshare: settle },
    vumoWeiboShare: { weiboshare: settle },
    ThirdPartyLogin: {
      callQQFunction: give(JSON.stringify(profile)),
      callWeiXinFunction: give(JSON.stringify(profile)),
      isTirdPartyPlatform: give({ isInstallQQ: 'YES', isInstallWeiXin: 'YES' }),
    },
  }

  const messaging: Plugins = {
    messagingPage: {
      config: ignore,
      // Delayed, so the caller's own code finishes before its action runs.
      ready: (action) => void setTimeout(action, 50),
      scanQRCode: ({ success }) => success({ resultStr: scanText }),
      chooseImage: ({ success }) => success({ localIds: [picture] }),
      uploadImage: ({ success }) => success({ serverId: 'demo' }),
      // Both outcomes go to complete and differ in errMsg alone. The trade number is what follows
      // the equals sign in package: "a=123" gives "123".
      chooseWXPay: ({ package: order, complete }) =>
        takeMoney(
          () => complete({ errMsg: 'chooseWXPay:ok' }),
          () => complete({ errMsg: 'chooseWXPay:cancel' }),
          order.split('=')[1],
        ),
    },
  }

  // The page and the wrappers below share this one array, so a reader of window.shellCalls sees
  // new calls as they come.
  const calls: NonNullable<Window['shellCalls']> = (window.shellCalls = [])
  /** Notes every call before it runs. */
  const watched = (name: string, plugin: unknown) =>
    Object.fromEntries(
      Object.entries(plugin as object).map(([operation, value]) => [
        operation,
        typeof value !== 'function'
          ? value
          : (...args: unknown[]) => {
              // Callbacks are left out: share(target, onSuccess, onFail) on vumoShare is noted as
              // "vumoShare.share" and the target. The operation is then called without its plugin
              // as this, so none may rely on it.
              calls.push([`${name}.${operation}`, ...args.filter((arg) => typeof arg !== 'function')])
              return value(...args)
            },
      ]),
    )

  if (platform === 'WeChat') {
    // Read once before the getter replaces it; reading it inside the getter would call the getter
    // again without end.
    const userAgent = `${navigator.userAgent} MicroMessenger/8.0`
    Object.defineProperty(navigator, 'userAgent', { get: () => userAgent })
    // Assigned without watched, so shellCalls stays empty here, and without has no effect.
    return void Object.assign(window, messaging)
  }

  const tell = (event: string) => document.dispatchEvent(new Event(event))
  // Set right away, so scripts can tell that a shell is there before its plugins are. Leaving out
  // device turns it false.
  Object.assign(window, { nativeShell: !without.includes('device') } satisfies Plugins)
  // The plugins come after the page, with the ready event.
  document.addEventListener('DOMContentLoaded', () => {
    // Any platform but iOS gets the Android set. The event below must follow the loop, as its
    // listeners may use the plugins at once.
    for (const [name, plugin] of Object.entries({ ...common, ...(platform === 'iOS' ? iOS : android) }))
      if (!without.includes(name)) Object.assign(window, { [name]: watched(name, plugin) })
    tell('shellready')
  })
  // A keyboard has no back key of a phone.
  addEventListener('keydown', ({ key }) => key === 'Escape' && tell('shellback'))
}
