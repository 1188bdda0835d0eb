// Passwords, codes, tokens, remembered logins and the user record never leave the device.
const credential =
  '_app2|pwd|pswd|passw|secret|credential|token|cookie|signature|open_?id|union_?id|' +
  '(?:security|auths?|check|validat\\w*|verif\\w*|identify\\w*|activation|sms|msg|wx)_?code|paySecurt'
const identity =
  '_app1|\\w+_KY|u_?id|current_?user(?:_?record)?|userActInfo|yxLoginInfo|telUserInfo|insuranceUserInfo'

const credentialName = new RegExp(credential, 'i')
const secretName = new RegExp(`${credential}|^(?:${identity})$`, 'i')

// In running text: a secret name, then ":" or "=", then the value, each perhaps in quotes or escaped.
const value = `"(?:\\\\.|[^"\\\\])*"?|\\\\+"[^"]*"?|'[^']*'?|[^\\s&#"'\\\\]+`
const secretPair = new RegExp(
  `((?:(?:${credential})\\w*|\\b(?:${identity}))(?:["'\\\\]|%22)*\\s*(?:[:=]|%3A|%3D)\\s*)(?:${value})`,
  'gi',
)

// An address that opens the app may log its user in.
const loginParameter =
  /([?&](?:client|code|key|name|mobile|email|phone_?number|id_?(?:card|no|num)|user_?(?:id|vs_?id|name)|objectid|quillonhome|riskUrl)=)[^&#\s"']+/gi
const loginPath = /((?:telappoint|insuranceToAPP)\/)[^?#\s"']+/g

export const isCredential = (path: string) => credentialName.test(path)
export const isSecret = (path: string) => path.split('.').some((name) => secretName.test(name))

/** The JSON text of a value, without its secrets. */
export const toJson = (value: unknown): string =>
  JSON.stringify(value, (name, member) => {
    if (secretName.test(name)) return undefined
    return typeof member === 'string' ? withoutSecrets(member) : member
  })

/** A text (an address, a message, a stored record) as it may be sent. */
export function withoutSecrets(text: string): string {
  if (/^\s*[[{]/.test(text)) {
    try {
      const record = JSON.parse(text)
      const clean = toJson(record)
      // Long numbers would change on the way through JSON, so a text without secrets stays as it is.
      return clean === JSON.stringify(record) ? text : clean
    } catch {
      // Not JSON after all.
    }
  }
  return text.replace(secretPair, '$1***').replace(loginParameter, '$1***').replace(loginPath, '$1***')
}
