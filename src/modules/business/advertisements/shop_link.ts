import { isWebAddress, toWebAddress } from '@/common/outside'
import { plugins } from '@/screen_framework/plugins'

/**
 * Opens a product in the shop: beside the app on a phone, in a browser as `inBrowser` says. Anything but a web address is
 * ignored.
 */
export function openShop(link: string, inBrowser: (address: string) => void) {
  const address = toWebAddress(link)
  if (!isWebAddress(address)) return
  const { nativeShell, device, pubplugin, inAppBrowser } = plugins()
  if (!nativeShell && !device) inBrowser(address)
  else if (device?.platform === 'iOS') pubplugin?.openOutBrowser?.([address])
  else inAppBrowser?.open(address)
}
