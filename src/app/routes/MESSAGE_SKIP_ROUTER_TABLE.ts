import { routes } from './entry'

export const MESSAGE_SKIP_ROUTER_TABLE = {
  ...routes('message_skip', {
    message_skip_controller: { controller: 'MessageSkipController', file: 'index' },
    extract_code_info: 'ExtractCodeInfoController',
    extract_all_info: 'ExtractAllInfoController',
  }),
  ...routes('qr_code_bussiness', {
    qrcode_skip_controller: { controller: 'QRCodeController', file: 'index' },
  }),
}
