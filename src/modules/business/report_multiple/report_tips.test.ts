import { expect, it } from 'vitest'
import { startAtHospital } from '../appointment/testing'
import { tipsFor } from './report_tips'

const words = (markup = '') => new DOMParser().parseFromString(markup, 'text/html').body.textContent

it.each([
  [
    'DONE|',
    { EXAM_STATUS: 1, LAB_STATUS: 1, QUERY_TYPE: 1 },
    true,
    '其他',
    ['已成功为您刷新【北京澄湖医院】的检查检验记录。其他', ''],
  ],
  ['DONE|', { EXAM_STATUS: 1, LAB_STATUS: 1, QUERY_TYPE: 1 }, true, '', ['', '']],
  [
    'DONE|',
    { EXAM_STATUS: '0', LAB_STATUS: '1', QUERY_TYPE: 3 },
    true,
    '',
    ['已成功为您刷新该医院的检验记录，该医院未开通门诊检查单查询功能', ''],
  ],
  [
    'DONE|',
    { EXAM_STATUS: 0, LAB_STATUS: 0, QUERY_TYPE: 1 },
    true,
    '',
    [
      '【北京澄湖医院】暂未开通检查检验单查询功能。如需查看其他医院的检查检验单记录，请切换医院',
      '暂无检查检验单记录',
    ],
  ],
  [
    'DONE|',
    { EXAM_STATUS: 1, LAB_STATUS: 1, QUERY_TYPE: 1 },
    false,
    '其他',
    ['', '暂未从【北京澄湖医院】查询到陈思远（0010026718）的检查检验单结果。试试更改就诊卡号。其他'],
  ],
  [
    'DONE|',
    { EXAM_STATUS: 1, LAB_STATUS: 0, QUERY_TYPE: 4 },
    false,
    '',
    ['', '暂未查询到陈思远（138****8000）的检查单结果，该医院未开通门诊检验单查询功能。'],
  ],
  [
    'REALNAMEING|',
    { EXAM_STATUS: 0 },
    false,
    '其他',
    ['实名认证中，请稍后下拉刷新查看检查检验记录。其他', '暂未从北京澄湖医院查取到检查检验结果记录'],
  ],
  [
    'REALNAME',
    {},
    false,
    '',
    ['您还未完成实名认证，请实名认证。', '暂未从北京澄湖医院查取到检查检验结果记录'],
  ],
])(
  'explains "%s" with %j, reports: %s, other hospitals: "%s"',
  async (message, offer, hasRows, other, texts) => {
    const app = await startAtHospital()
    const { tips, emptyText } = tipsFor({ message, offer, hasRows }, app.get('Current'), other)!
    expect([words(tips), words(emptyText)]).toEqual(texts)
  },
)

it('the name of a patient is no markup', async () => {
  const app = await startAtHospital()
  app
    .get('CustomPatientService')
    .makeCurrent({ USER_VS_ID: '1', OFTEN_NAME: '<a onclick="goToAuth()">甲</a>' }, 'chosen')
  const { emptyText } = tipsFor(
    { message: 'x', offer: { EXAM_STATUS: 1, LAB_STATUS: 1 }, hasRows: false },
    app.get('Current'),
    '',
  )!
  expect(emptyText).toContain('&lt;a onclick')
})
