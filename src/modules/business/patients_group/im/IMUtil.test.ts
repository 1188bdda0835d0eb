/*
 * Checks the conversion between the browser kit's records and the app's, with fixtures in the
 * kit's shape. The table sends one message per case through `dealAnyMsg` and compares just the
 * fields a case names, because `toMatchObject` ignores the others. The remaining tests cover the
 * way back, a group's join mode and a list with unreadable entries.
 */
import { expect, it } from 'vitest'
import { IMUtil } from './IMUtil'
import type { KitMessage, KitTeam } from './kit'

/**
 * `more` is spread last, so a case can replace a default; the cast lets it pass fields of the
 * wrong shape.
 */
const said = (more: Partial<KitMessage>) =>
  ({
    ...{ scene: 'p2p', from: 'hvdr7', to: 'hvpa1', time: 5, type: 'text', flow: 'in' },
    ...{ sessionId: 'p2p-hvdr7', target: 'hvdr7', status: 'success', idClient: 'a' },
    ...more,
  }) as KitMessage
const team = { scene: 'team', sessionId: 'team-66-001', to: '66-001', target: '66-001' } as const
const noTag = { remoteExtension: {} }

it.each([
  [
    'a text without anything',
    said({ text: '好' }),
    { content: '好', sessionId: 'hvdr7', scene: 0, flow: 1, ...noTag },
  ],
  ['a group whose id has hyphens', said(team), { sessionId: '66-001', scene: 1 }],
  ['an extension that is no record', said({ custom: '[1]' }), noTag],
  ['a broken extension', said({ custom: '{"type":' }), noTag],
  [
    'a voice clip',
    said({ type: 'audio' }),
    { content: '[语音]', remark: expect.stringContaining('下载岚禾诊APP') },
  ],
  [
    'a picture',
    said({ type: 'image', file: { name: 'a', ext: 'jpg', url: 'https://a/b' } }),
    { attach: { url: 'https://a/b', filePath: 'https://a/b' } },
  ],
  ['a card', said({ type: 'custom', content: '{"scMsgType":5}' }), { attach: { scMsgType: 5 } }],
  ['a broken card', said({ type: 'custom', content: 'x' }), { attach: {} }],
  [
    'an event about one person',
    said({ ...team, type: 'notification', attach: { type: 'acceptTeamInvite', account: 'hvpa2' } as never }),
    { attach: { type: 9, accounts: ['hvpa2'] } },
  ],
  [
    'an event that only names users',
    said({
      ...team,
      type: 'notification',
      attach: { type: 'leaveTeam', users: [{ account: 'b' }] } as never,
    }),
    { attach: { type: 2, accounts: ['b'] } },
  ],
])('reads %s', (_, message, expected) => {
  expect(IMUtil.dealAnyMsg(message)).toMatchObject(expected)
})

it('gives a message back as the kit knows it', () => {
  const kinds = [
    said({ text: '好', custom: '{"atList":["b"]}' }),
    said({ ...team, type: 'custom', content: '{"scMsgType":3}', custom: '{}' }),
    said({ type: 'tip', tip: '已结束', custom: '{"type":"hvpa-tip-1002"}' }),
  ]
  // `custom` and `content` are compared as strings, so the fixtures must be written exactly as
  // `JSON.stringify` prints them, without spaces.
  for (const message of kinds) expect(IMUtil.reDealMsg(IMUtil.dealAnyMsg(message))).toMatchObject(message)
})

it('lets nobody into a group that refuses everybody without asking', () => {
  expect(IMUtil.dealGroup({ joinMode: 'rejectAll', valid: true } as KitTeam)).toMatchObject({ joinMode: 1 })
})

it('keeps the messages that can be read when others can’t', () => {
  // Reading `type` of `null` throws, which must cost that entry alone. `users: {}` is no array and
  // is left as it is, and a text never looks at its `file`, so 'b' and 'a' both remain, in order.
  const broken = [null, said({ type: 'notification', attach: { users: {} } as never, idClient: 'b' })]
  const read = IMUtil.dealMsgs([...broken, said({ text: '好', file: null as never })] as KitMessage[])
  expect(read.map(({ id }) => id)).toEqual(['b', 'a'])
})
