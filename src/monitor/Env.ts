/**
 * Works out from the user agent and the address where a page runs, for use in error reports.
 * Browser and platform are both found by the first pattern that fits, so order matters: Chrome
 * names Safari too, and must be tried before it.
 */
const browsers: [RegExp, string][] = [
  [/MicroMessenger/i, 'WeChat'],
  [/Edge/i, 'Edge'],
  [/Chrome/i, 'Chrome'],
  [/Safari/i, 'Safari'],
  [/Firefox/i, 'Firefox'],
  [/MSIE|Trident/i, 'IE'],
  [/Opera/i, 'Opera'],
]

const windowsVersions: Record<string, string> = {
  '5.1': 'Windows XP(32位)',
  '5.2': 'Windows XP(64位)',
  '6.0': 'Windows Vista',
  '6.1': 'Windows 7',
  '6.2': 'Windows 8',
  '6.3': 'Windows 8.1',
  '10.0': 'Windows 10',
}

export const getBrowserType = (userAgent = navigator.userAgent) =>
  browsers.find(([sign]) => sign.test(userAgent))?.[1] ?? 'Unknown'

const getScreenSize = () => (window.screen ? `${screen.width}*${screen.height}` : 'Unknown')

function platformOf(userAgent: string): [platformType: string, osType: string] {
  // Takes the text in the first brackets; its first part names the device, its second usually the
  // system.
  const system = /\(([^)]*)/.exec(userAgent)?.[1] ?? ''
  const [device, details = ''] = system.split('; ')
  // Needs at least two numbers: "13_3" is found in "CPU iPhone OS 13_3 like Mac OS X", a lone "10"
  // is not.
  const version = /\d+(?:[._]\d+)+/.exec(details)?.[0] ?? ''
  if (/iPhone/i.test(device)) return ['iPhone', `IOS ${version}`]
  if (/iPad/i.test(device)) return ['iPad', `IOS${version}`]
  if (/Mac/i.test(device)) return ['Mac', `OS X ${version}`]
  // A desktop Linux starts with "X11" and gets past this line to its own case below.
  if (/Linux/i.test(device)) return ['Android', `Android ${version}`]
  // Has to come before the plain Windows test, which would match as well.
  if (/Windows Phone/i.test(system)) {
    return ['Windows Phone', /Windows Phone [\d.]+/i.exec(system)?.[0] ?? '']
  }
  if (/Windows/i.test(userAgent)) {
    const nt = /Windows NT ([\d.]+)/i.exec(system)?.[1]
    return ['Windows', nt ? (windowsVersions[nt] ?? 'Windows') : '']
  }
  if (/X11/i.test(device)) return ['Linux', 'Linux']
  return ['Unknown', 'Unknown']
}

export function getPlatformOs(userAgent = navigator.userAgent) {
  const [platformType, osType] = platformOf(userAgent)
  return { platformType, osType: osType.replace(/_/g, '.') }
}

export function isProdEnv(hosts: string[], { href, protocol, host } = location) {
  // Wins over the list of hosts, even where a local address is entered there.
  if (href.includes('localhost')) return false
  return protocol === 'file:' || (host !== '' && hosts.includes(host))
}

/** The part of an error report that says where the page runs. */
export function getEnvironment(prodEnvHost: string[]) {
  const { platformType, osType } = getPlatformOs()
  return {
    platformType,
    opsystemType: osType,
    userAgent: navigator.userAgent,
    screenSize: getScreenSize(),
    prodEnv: isProdEnv(prodEnvHost) ? '1' : '0',
    browserType: getBrowserType(),
  }
}
