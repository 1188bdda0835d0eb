export type Tone = 'success' | 'warning' | 'danger' | 'plain'

const TONES: Record<string, Tone> = { green: 'success', orange: 'warning', yellow: 'warning', red: 'danger' }

/** A status as servers send it: "red|退款失败" brings its colour along. */
export function statusOf(status: string | null | undefined): { tone: Tone; text: string } {
  const [, colour = '', text = ''] = /^(?:([^|]*)\|)?(.*)$/s.exec(status ?? '') ?? []
  return { tone: TONES[colour.trim().toLowerCase()] ?? 'plain', text }
}
