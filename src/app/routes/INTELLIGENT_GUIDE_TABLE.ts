import { routes } from './entry'

export const INTELLIGENT_GUIDE_TABLE = routes('intelligentGuide', {
  smartGuide: { controller: 'IntelligentGuideController', file: 'index' },
})
