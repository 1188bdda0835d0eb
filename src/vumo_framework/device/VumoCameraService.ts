/*
 * Fetches pictures through the shell's plugins, handing the caller's callbacks and options
 * straight on. Nothing is returned, and where the plugin is missing neither callback is called.
 */
import {
  plugins,
  type OnDone,
  type OnFail,
  type PictureOptions,
  type PicturesOptions,
} from '@/screen_framework/plugins'
import { VumoModule } from '../VumoModule'

/** Pictures by their addresses on the device. */
export class VumoCameraService {
  getPicture(onSuccess: OnDone<string>, onFail: OnFail, options: PictureOptions) {
    plugins().cameraPlugin?.getPicture(onSuccess, onFail, options)
  }

  getPictures(onSuccess: OnDone<string[]>, onFail: OnFail, options: PicturesOptions) {
    const { device, imagePicker, vumoImagePicker } = plugins()
    // Only iOS uses `vumoImagePicker`; any other platform, or none reported, falls to
    // `imagePicker`.
    const picker = device?.platform === 'iOS' ? vumoImagePicker : imagePicker
    picker?.getPictures(onSuccess, onFail, options)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoCameraService: VumoCameraService
  }
}

VumoModule()
  .group('vumo.framework.device.camera')
  .type('service')
  .name('VumoCameraService')
  .action(() => new VumoCameraService())
  .build()
