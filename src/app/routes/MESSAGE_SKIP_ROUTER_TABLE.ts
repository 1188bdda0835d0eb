import { routes } from './entry'

export const MESSAGE_SKIP_ROUTER_TABLE = {
  ...routes(
    { feature: 'message_skip', acts: 'login' },
    {
      message_skip_controller: { controller: 'MessageSkipController', file: 'index' },
      extract_code_info: 'ExtractCodeInfoController',
      extract_all_info: 'ExtractAllInfoController',
    },
  ),
  ...routes(
    { feature: 'qr_code_bussiness', acts: 'login' },
    {
      qrcode_skip_controller: { controller: 'QRCodeController', file: 'index' },
    },
  ),
}
