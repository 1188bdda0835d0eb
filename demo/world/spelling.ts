import { pinyin } from 'pinyin-pro'

/** "XINXUEGUANNEIKE" */
export const spellingOf = (name: string) =>
  pinyin(name, { toneType: 'none', type: 'array' }).join('').toUpperCase()
