/*
 * Checks from both sides what the privacy functions let through: texts with secrets must lose
 * them, and harmless texts that look similar must come back unchanged. The secrets are made-up
 * markers, so one pattern can search the results for what is left of them.
 */
import { describe, expect, it } from 'vitest'
import { toJson, withoutSecrets } from './privacy'

describe('what may leave the device', () => {
  it.each([
    [
      'login parameters',
      'https://h/?wx_forward=home&openid=SECRET&code=SECRET&deptCode=12#/a?token=SECRET&b=1',
    ],
    ['a partner login', 'https://h/?client=SECRET&credentials=SECRET&phoneNumber=SECRET&userSource=1'],
    ['an encoded address', 'https://h/?back=https%3A%2F%2Fx%3Fpwd%3DSECRET&b=1'],
    ['an entry address', 'file:///index.html#/telappoint/1001/SECRET/SECRET/SECRET'],
    ['a payment', 'https://h/pay?op=tppay&MSG_CODE=123456&paySecurt=SECRET&CARD_PWD=SECRET&b=1'],
    ['a message with a record', 'login failed: {"USER":"a","PASSWORD":"SEC\\"RET, SECRET"}'],
    ['a plain message', "smsCode: SECRET, pwd='SECRET SECRET'"],
    ['a record', '{"a":{"yxToken":"SECRET","list":[{"SECURITY_CODE":123456,"CHECK_CODE":"SECRET"}]}}'],
    ['a record in a record', JSON.stringify({ data: JSON.stringify({ pwd: 'SEC"RET' }) })],
    ['half a record in a record', `x ${JSON.stringify({ data: JSON.stringify({ pwd: 'SECRET' }) })}`],
    [
      'the remembered login',
      '{"_app1":"SECRET","13800138000_KY":123456,"_app2":"SECRET","authsCode":"SECRET","UId":"SECRET"}',
    ],
  ])('%s', (_, text) => {
    // The halves are searched for separately because some values hold a quote in the middle: a
    // match that ends at the quote in `SEC"RET` would leave `RET` behind.
    expect(withoutSecrets(text)).not.toMatch(/SEC|RET|123456/)
  })

  it.each([
    'Unexpected token < in JSON at position 0',
    'https://h/index.html?wx_forward=home&deptCode=12&hospitalId=1001#/home',
    '{"code":302,"message":"kicked","ORDER_ID":12345678901234567890}',
    'TypeError: x is null\n    at checkPassword (https://h/assets/login-token.js:12:5)',
  ])('keeps %s', (text) => {
    // The long `ORDER_ID` would be rounded by parsing, so this holds only if the original text is
    // returned and not its JSON copy.
    expect(withoutSecrets(text)).toBe(text)
  })

  it('cleans the texts inside a record', () => {
    expect(toJson({ route: '/a?token=SECRET', time: 1, password: 'SECRET' })).toBe(
      '{"route":"/a?token=***","time":1}',
    )
  })
})
