import { routes } from './entry'

export const ABOUT_HELV_TABLE = {
  ...routes('abouthelv', {
    abouthelv: { controller: 'AboutHelvController', file: 'index' },
    abouthelv_help: { controller: 'HelpController', file: 'views/help', url: '/abouthelv/help' },
    abouthelv_newFeedback: {
      controller: 'FeedbackController',
      file: 'views/feedback',
      url: '/abouthelv/feedback',
    },
    abouthelv_feedback: {
      controller: 'NewFeedbackController',
      file: 'views/newFeedback',
      url: '/abouthelv/newFeedback',
    },
    abouthelv_webview: { controller: 'WebUrlController', file: 'views/weburl', url: '/abouthelv/webview' },
    other_web_url: {
      controller: 'OtherWebUrlController',
      file: 'views/weburl',
      url: '/abouthelv/other_web_url',
    },
    risk_web_url: { controller: 'RiskWebUrlController', url: '/abouthelv/risk_web_url' },
  }),
  ...routes('login', {
    abouthelv_login: { controller: 'LoginController', file: 'index', url: '/abouthelv/login' },
  }),
}
