/** The object that a host app injects into a page it embeds. */
interface HostBridge {
  callHandler(name: string, data: unknown, reply: (response?: unknown) => void): void
  registerHandler(name: string, handler: (payload: unknown, reply: (response: unknown) => void) => void): void
}

/**
 * Looked up anew on each use, because the host may inject its object after this module has loaded.
 */
const hostBridge = () => (globalThis as { hostBridge?: HostBridge }).hostBridge
/** The page is embedded in a host app. */
export const hasHost = () => !!hostBridge()

export const ANDROID_PAY_MENT_TYPE = [1, 2]
export const IOS_PAY_MENT_TYPE = [1, 2, 3]

export const util = {
  // Zero and false do not count as empty, so a `payType` of 0 passes `refuseEmpty`.
  isNullOrEmpty: (value: unknown) => value === undefined || value === null || value === '',
  isEmptyObject(value: object) {
    for (const _ in value) return false
    return true
  },
}

/**
 * A host may reply with an object or with JSON text: '{"result":1}' becomes an object, while text
 * that does not parse is handed on unchanged.
 */
const parsed = (reply: unknown) => {
  if (typeof reply !== 'string') return reply
  try {
    return JSON.parse(reply)
  } catch {
    return reply
  }
}

const refuseEmpty = (value: unknown, text: string) => {
  if (util.isNullOrEmpty(value)) throw new Error(text)
}

/** The link to the host app's script bridge; without a host its functions wait for ever. */
export const baseController = {
  // With a host present the action runs before this returns; otherwise it runs once, on the ready
  // event. The host object must be in place by then, since `send` uses it unchecked.
  bridgeReady(action: () => void) {
    if (hostBridge()) action()
    else document.addEventListener('hostbridgeready', action, { once: true })
  },

  // Call it through `bridgeReady`: without a host the promise rejects. The callback gets the
  // parsed reply before the promise resolves.
  send<T = unknown>(name: string, data: unknown, callback?: (reply: T) => void): Promise<T> {
    refuseEmpty(name, '事件名称不能为空')
    return new Promise((resolve) =>
      hostBridge()!.callHandler(name, data, (response) => {
        const reply = parsed(response)
        callback?.(reply)
        resolve(reply)
      }),
    )
  },

  /** Answers a host's calls with `data`; resolves with what the first call brings. */
  register(name: string, data?: unknown): Promise<unknown> {
    refuseEmpty(name, '事件名称不能为空')
    return new Promise((resolve) =>
      hostBridge()!.registerHandler(name, (payload, reply) => {
        reply({ result: 0, msg: '', data })
        resolve(payload)
      }),
    )
  },
}

interface Payment {
  payType: number | string
  orderNo: string
  orderInfo: unknown
}

export const bridge = {
  /** Resolves with status "0" when paid. */
  payHandler({
    payType,
    orderNo,
    orderInfo,
  }: Payment): Promise<{ status?: number | string; orderNo: string }> {
    // These checks throw straight away instead of rejecting the promise, so a bad payment never
    // waits for the host.
    refuseEmpty(payType, '支付类型不能为空')
    refuseEmpty(orderNo, '支付订单号不能为空')
    return new Promise((resolve) =>
      baseController.bridgeReady(() =>
        baseController.send<{ result?: string }>('pay', { payType, orderNo, orderInfo }, (reply) =>
          resolve({ status: reply?.result, orderNo }),
        ),
      ),
    )
  },

  closeWebview(data: unknown) {
    baseController.bridgeReady(() => void baseController.send('close', { data }))
  },

  /** `expire` in days. */
  setStorage({ name, value, expire }: { name: string; value: unknown; expire: number }) {
    refuseEmpty(name, '存储名称不能为空')
    // Any falsy value, 0 and the empty text included, is sent as null. Days become seconds: 30
    // gives 2592000. The text is made now, so changes to `value` while waiting for the host have
    // no effect.
    const record = { name, value: value ? JSON.stringify(value) : null, expire: expire * 86400 }
    baseController.bridgeReady(() => void baseController.send('setStorage', record))
  },

  getStorage(name: string): Promise<unknown> {
    refuseEmpty(name, '存储名称不能为空')
    return new Promise((resolve) =>
      baseController.bridgeReady(() =>
        baseController.send<{ result?: string }>('getStorage', { name }, (reply) => {
          // Undoes the `JSON.stringify` of `setStorage`. Without a result the promise stays
          // pending, so code after an `await` runs only when there is a value.
          if (reply?.result) resolve(parsed(reply.result))
        }),
      ),
    )
  },
}
