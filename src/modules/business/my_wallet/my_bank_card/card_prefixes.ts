/**
 * Whose cards begin with which six digits: prefix, issuer, and how many entries in a row are alike. To be replaced by the
 * issuers' full list; of the others the bank is chosen by hand.
 */
const RUNS: [prefix: number, issuer: string, times: number][] = [
  [102033, '广东发展银行', 1],
  [103000, '中国农业银行', 1],
  [185720, '昆明农联社', 1],
  [622211, '中国工商银行', 408],
  [622211, '中国工商银行.', 1],
  [622215, '中国工商银行.', 7],
  [622215, '中国工商银行', 1],
  [622700, '中国建设银行', 443],
  [622848, '中国农业银行', 67],
  [955880, '中国工商银行', 129],
  [998800, '深圳发展银行', 5],
]
const entries = RUNS.flatMap(([prefix, issuer, times]) =>
  Array.from({ length: times }, () => ({ prefix, issuer })),
)

/** Ascending, with repeats; the issuer of each stands at the same place of `bankName`. */
export const bankBin = entries.map(({ prefix }) => prefix)
export const bankName = entries.map(({ issuer }) => issuer)

/** What a card's number can begin with. */
export const ISSUED =
  '10,18,30,35,37,40,41,42,43,44,45,46,47,48,49,50,51,52,53,54,55,56,58,60,62,65,68,69,84,87,88,94,95,98,99'
