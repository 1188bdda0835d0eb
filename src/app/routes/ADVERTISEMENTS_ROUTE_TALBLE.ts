import { routes } from './entry'

export const ADVERTISEMENTS_ROUTE_TALBLE = routes('advertisements', {
  advertisements: { controller: 'AdvertisementsController', file: 'index' },
  web_page: 'webPageController',
  pthisis: { controller: 'PhthisisController', file: 'views/phthisis' },
  spring: 'SpringController',
  crowdFunding: 'CrowdFundingController',
  crowdIntroduce: { file: 'views/crowd_introduce' },
  goods: 'GoodsController',
})
