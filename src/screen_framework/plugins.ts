export type OnDone<Result = unknown> = (result: Result) => void
export type OnFail = (error?: unknown) => void
/** A plugin's operation: callbacks first, then its arguments. It answers later, and once at most. */
export type Call<Result = unknown, Args = void> = (
  onSuccess: OnDone<Result>,
  onFail: OnFail,
  args: Args,
) => void

export interface Device {
  platform: 'Android' | 'iOS'
  model: string
  version: string
  uuid: string
}

export interface PictureOptions {
  /** 0 to 100. */
  quality?: number
  targetWidth?: number
  targetHeight?: number
  allowEdit?: boolean
  encodingType?: 'jpeg' | 'png'
  sourceType?: 'camera' | 'savedAlbum' | 'library'
  saveToPhotoAlbum?: boolean
  correctOrientation?: boolean
}

export interface PicturesOptions {
  maximumImagesCount: number
  quality: number
}

export interface Upload {
  /** Of the file on the device. */
  address: string
  server: string
  fieldName: string
  fileName: string
  mimeType: string
  params: Record<string, unknown>
}

export interface ReadEvent {
  target: { result: string }
}

export interface Position {
  latitude: number | string
  longitude: number | string
  city?: string
}

export interface IOSPosition {
  Latitude: number
  Longtitude: number
  /** Street and house. */
  address?: string
}

/** What the shell tells the page, as events of the document. */
export const SHELL_EVENTS = {
  ready: 'shellready',
  resume: 'shellresume',
  back: 'shellback',
  menu: 'shellmenu',
  keyboardShow: 'shellkeyboardshow',
  keyboardHide: 'shellkeyboardhide',
} as const

type Pay = Call<unknown, unknown>
type Share = Call<unknown, readonly string[]>

export interface MessagingPage {
  config(settings: {
    debug: boolean
    appId: string
    timestamp: string | number
    nonceStr: string
    signature: string
    jsApiList: string[]
  }): void
  ready(action: () => void): void
  scanQRCode(options: {
    needResult: 0 | 1
    scanType: string[]
    success: (result: { resultStr: string }) => void
  }): void
  /** Pictures are known by ids of this page. */
  chooseImage(options: {
    count: number
    sizeType: string[]
    sourceType: string[]
    success: (result: { localIds: string[] }) => void
    fail: OnFail
  }): void
  getLocalImgData?(options: {
    localId: string
    success: (result: { localData: string }) => void
    fail: OnFail
  }): void
  /** To the messaging app's server, which gives it to the hospital's by another id. */
  uploadImage(options: {
    localId: string
    isShowProgressTips: 0 | 1
    success: (result: { serverId: string }) => void
    fail: OnFail
  }): void
  /** Answers "chooseWXPay:ok" when paid. */
  chooseWXPay(options: WXPayment & { complete: (answer: { errMsg: string }) => void }): void
}

/** What the server signs for a payment in the messaging app. */
export interface WXPayment {
  timeStamp: string | number
  nonceStr: string
  package: string
  signType: string
  paySign: string
}

/** The native shell's plugins as the page finds them; each may be missing and then never calls back. */
export interface Plugins {
  /** Stands in the page before the app's script; the other plugins follow with the ready event. */
  nativeShell?: boolean
  device?: Device
  splashscreen?: { hide(): void }
  /** The shell's own application object: of Android, then of iOS. */
  app?: { exitApp(): void }
  vumoApp?: { exitApp(): void }
  pubplugin?: {
    goHome(): void
    /** Opens an address in the phone's own browser. */
    openOutBrowser?(list: [address: string]): void
    precisionMarketForWKWebView?(list: [{ url: string }]): void
  }
  /** A window over the app, with an address bar. */
  inAppBrowser?: { open(address: string): void }
  clipboardPlugin?: { copy: Call<void, string> }
  /** Tells of the keyboard by events of the document. */
  keyboardPlugin?: { disableScroll(isOff: boolean): void; close(): void }

  cameraPlugin?: { getPicture: Call<string, PictureOptions> }
  /** Pick several pictures: on Android, then on iOS. */
  imagePicker?: { getPictures: Call<string[], PicturesOptions> }
  vumoImagePicker?: { getPictures: Call<string[], PicturesOptions> }
  fileTransfer?: { upload: Call<{ response: string }, Upload> }
  /** Files of the app; missing ones, directories too, come into being. */
  fileSystem?: {
    write: Call<void, { directory: string; name: string; data: string }>
    readAsText: Call<ReadEvent, string>
    /** Of any file on the device, by its address. */
    readAsDataURL: Call<ReadEvent, string>
  }
  /** Reads the verification code of the next incoming message. */
  smsReader?: { getMessage: Call<string> }
  networkPlugin?: { type: string; getInfo: Call }
  phonePlugin?: { call: Call<void, string> }
  scanning?: { scann: Call<string> }

  /** Positions and navigation on Android. */
  bdlocation?: {
    getCurrentPosition: Call<Position>
    startNavigation: Call<string, readonly (number | string)[]>
  }
  /** Positions and maps on iOS. */
  map?: {
    checkLocationServicesAuthorizationStatus: Call
    getCityName: Call<string, []>
    getLatitudeAndLongtitude: Call<IOSPosition, []>
    getCityCode: Call<{ city?: string; district?: string }, []>
    showSurroundingMap: Call<unknown, unknown>
    destorySurroundMapIOS: Call<unknown, unknown>
    showMap: Call<unknown, unknown>
  }

  /** Payment on Android, then one object a channel on iOS. */
  vumoPay?: { payForAndroid(channel: string, onSuccess: OnDone, onFail: OnFail, order: unknown): void }
  vumoWXPay?: { wxpay: Pay }
  vumoAliPay?: { alipay: Pay }
  vumoUPPay?: { uppay: Pay }
  vumoHVPay?: { hvpay: Pay }
  vumoTLPay?: { tlpay: Pay }
  /** A bank's own app around the page, on Android. */
  mbcpay?: { b2c(order: string): void }

  /** Sharing on Android, then one object an app on iOS. */
  vumoShare?: { share(target: string, onSuccess: OnDone, onFail: OnFail, content: readonly string[]): void }
  umengSocial?: { share: Share; authorize: Call<Record<string, unknown>, [app: string]> }
  vumoWXShare?: { wxshare: Share; wxhyshare: Share }
  vumoTencentShare?: { tencentshare: Share }
  vumoWeiboShare?: { weiboshare: Share }
  /** Login with other apps' accounts on iOS; profiles come as JSON text. */
  ThirdPartyLogin?: {
    callQQFunction: Call<string>
    callWeiXinFunction: Call<string>
    isTirdPartyPlatform: Call<{ isInstallQQ?: string; isInstallWeiXin?: string }>
  }

  /** The messaging app's interface for the pages in its browser. */
  messagingPage?: MessagingPage

  push?: {
    registered: boolean
    userid: string | null
    appid: string | null
    channelid: string | null
    init(argument?: unknown): unknown
    successFn(argument?: unknown): unknown
    message(argument?: unknown): unknown
    failureFn(argument?: unknown): unknown
    getParams?: Call<{ userid: string; channelid: string }>
  }
  umengChannel?: { getUMengChannel: Call<string, unknown> }
  versionCheck?: {
    checkVersion: Call<unknown, string>
    /** 1: there is a newer version. */
    getNewVersionState: Call<number | string, string>
    updateJS4WhiteList?: Call<unknown, [userId: string]>
  }
  /** Parameters that another app handed over. */
  thirdParams?: { getParams: Call }
  /** The video-call kit. */
  TyRtc?: { login: Call<unknown, unknown>; logout: Call<unknown, []>; video: Call<unknown, unknown> }
  NeteaseIMPlugin?: { imMethod: Call<never, { function: string; params?: unknown }> }
}

const shell = new Proxy({} as Plugins, {
  // An element's id makes a global of its own, which is inherited.
  get: (_, name) => (Object.hasOwn(globalThis, name) ? Reflect.get(globalThis, name) : undefined),
})

/** The shell puts its objects on the page. */
export const plugins = () => shell
