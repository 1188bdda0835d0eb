/*
 * Checks how a user agent is turned into platform, system version and browser, and which addresses
 * count as production. Plain strings and addresses are passed in, so the results do not depend on
 * where the tests run.
 */
import { describe, expect, it } from 'vitest'
import { getBrowserType, getPlatformOs, isProdEnv } from './Env'

describe('the environment of a page', () => {
  // The spacing of the expected names is part of the check: "IOS 13.3" for a phone, "IOS12.1" for
  // a tablet.
  it.each([
    ['Mozilla/5.0 (iPhone; CPU iPhone OS 13_3 like Mac OS X) AppleWebKit/605.1.15', 'iPhone', 'IOS 13.3'],
    ['Mozilla/5.0 (iPad; CPU OS 12_1 like Mac OS X) AppleWebKit/605.1.15', 'iPad', 'IOS12.1'],
    ['Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15', 'Mac', 'OS X 10.15.7'],
    ['Mozilla/5.0 (Linux; Android 8.1.0; OPPO R11) AppleWebKit/537.36', 'Android', 'Android 8.1.0'],
    ['Mozilla/5.0 (Linux; Android 10; HMA-AL00) AppleWebKit/537.36', 'Android', 'Android '],
    [
      'Mozilla/5.0 (Windows Phone 10.0; Android 6.0.1) AppleWebKit/537.36',
      'Windows Phone',
      'Windows Phone 10.0',
    ],
    ['Mozilla/5.0 (Windows NT 6.1; Win64; x64) AppleWebKit/537.36', 'Windows', 'Windows 7'],
    ['Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36', 'Linux', 'Linux'],
    ['curl/7.0', 'Unknown', 'Unknown'],
  ])('%s', (userAgent, platformType, osType) => {
    expect(getPlatformOs(userAgent)).toEqual({ platformType, osType })
  })

  it('tells a web view inside the messaging app from a browser', () => {
    // This user agent names Chrome and Safari as well, so the result depends on the order of the
    // patterns.
    expect(getBrowserType('Chrome/80.0 Mobile Safari/537.36 MicroMessenger/7.0')).toBe('WeChat')
    expect(getBrowserType('Chrome/80.0 Mobile Safari/537.36')).toBe('Chrome')
    expect(getBrowserType('Version/13.1 Safari/605.1')).toBe('Safari')
  })

  it.each([
    ['https://h.example:8443/app', true],
    ['https://h.example/app', false],
    ['http://localhost:5173/app', false],
    ['file:///android_asset/www/index.html', true],
  ])('%s is production: %s', (address, expected) => {
    // A URL can stand in for the location, as only its address, protocol and host are read. The
    // host includes the port, so 8443 decides the first two rows.
    expect(isProdEnv(['h.example:8443', 'localhost:5173'], new URL(address) as unknown as Location)).toBe(
      expected,
    )
  })
})
