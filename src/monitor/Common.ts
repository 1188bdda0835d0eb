import { aesDecrypt } from '@/vumo_framework/cipher'
import { isCredential, isSecret, toJson } from './privacy'
import { complain, safely } from './safely'

export const appIDCheck = (id: string) => /^\w{32}$/.test(id)

/** A parameter of an address, not decoded. */
export function getUrlQueryParam(url: string, name: string) {
  const query = url.split('?')[1] ?? ''
  return new RegExp(`${name}=([\\w%.]*)`).exec(query)?.[1] ?? ''
}

/** Follows a dotted path; null where it ends early. */
function getParamFromObject(object: unknown, path: string): unknown {
  return (
    path.split('.').reduce<unknown>((value, name) => (value as Record<string, unknown>)?.[name], object) ??
    null
  )
}

/** A text that the page keeps; the store may be closed to it. */
export const stored = (key: string) => localStorage.getItem(key) ?? sessionStorage.getItem(key)

/** The texts under the given keys, for an error report. */
export function getStorage(keys: string[]) {
  const found: { key: string; value?: string }[] = []
  for (const key of keys.filter((one) => !isSecret(one))) {
    safely('LocalStorage获取异常：', () => found.push({ key, value: stored(key) ?? undefined }))
  }
  return found
}

/** The page globals at the given dotted paths, for an error report. */
export function getWindowParam(paths: string[]) {
  const found: { key: string; value: unknown }[] = []
  for (const key of paths.filter((one) => !isSecret(one))) {
    safely('全局属性获取异常：', () => {
      const param = getParamFromObject(window, key) || null
      const value = param && typeof param === 'object' ? toJson(param) : param
      found.push({ key, value: typeof value === 'string' && value.length > 1000 ? '该属性值过长' : value })
    })
  }
  return found
}

/** The user's phone number, which lies under a storage key or in a field of the record there. */
export function getPhoneNumber(phoneKey: string) {
  if (!phoneKey || isCredential(phoneKey)) return null
  try {
    const [key, ...path] = phoneKey.split('.')
    const text = stored(key)
    const value = path.length && text ? getParamFromObject(JSON.parse(text), path.join('.')) : text
    const number = String(value).length === 32 ? aesDecrypt(String(value)) : String(value)
    // Whatever else lies there (a login name, say) is nobody's phone number.
    return /^1\d{10}$/.test(number) ? number : null
  } catch (error) {
    complain('获取手机号失败', error)
    return null
  }
}
