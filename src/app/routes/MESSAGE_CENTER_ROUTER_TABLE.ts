import { routes } from './entry'

export const MESSAGE_CENTER_ROUTER_TABLE = routes('messagecenter', {
  messagecenter: { controller: 'MessageCenterController', file: 'index' },
  query_card_result: 'QueryCardResultController',
  show_web_page: 'ShowWebPageController',
  show_html: 'ShowHtmlController',
  my_healthy: 'MyHealthyController',
})
