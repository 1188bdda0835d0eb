import './RouterConfig'
import type { ScreenFiles, Template } from '@/screen_framework/loader'

/** Every screen there is, and with it every state; the home tab comes with the app. */
export const screens: ScreenFiles = {
  controllers: import.meta.glob([
    '/src/modules/**/{*Controller,*ControllerNew,AdministratorLogin}.ts',
    '!**/{Tabs,Hospital}Controller.ts',
  ]),
  // Screens are named in small letters, the components in them with a capital.
  templates: import.meta.glob<Template>(['/src/{modules,include}/**/[a-z]*.vue', '!**/hospital/index.vue']),
}
