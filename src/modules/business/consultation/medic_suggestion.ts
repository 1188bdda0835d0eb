/*
 * Looks up the Chinese wording for a dosing frequency in a fixed table that is turned into a list
 * once, when the module loads.
 */
import type { Code } from '@/common/records'

/** How often a medicine is taken, by the server's codes. */
const frequencyEnum = Object.entries({
  always: '总是',
  bid: '2次/天',
  once: '一次',
  prn: '必要时',
  q12h: '1次/12小时',
  q15d: '15天/次',
  q2h: '1次/2小时',
  q30d: '30天/次',
  q3d: '3天/次',
  q4d: '4天/次',
  q4h: '1次/4小时',
  q5d: 'q5d',
  q6d: '6天/次',
  q6h: '1次/6小时',
  q7d: '7天/次',
  q8h: '1次/8小时',
  qd: '1次/天',
  qh: '1次/小时',
  qid: '4次/天',
  qn: '1次/晚',
  qod: '隔日1次',
  sos: '需要时',
  st: '马上',
  tid: '3次/天',
  tiw: '3次/周',
}).map(([code, name]) => ({ code, name }))

/**
 * The match is strict, so 'BID' in capitals gives undefined like an unknown code.
 */
export const frequencyName = (frequency?: Code) => frequencyEnum.find(({ code }) => code === frequency)?.name
