/**
 * An answer belongs to the screen and to the login that asked for it. While one is dealt with that comes too late, no
 * screen, popup or page of others opens, and neither the login nor what is current changes: the doors to all of these ask
 * here. What follows an `await` is no answer any more: it asks `$isShown`.
 */
interface Answer {
  /** The user has left the screen that asked. */
  hasLeft: boolean
  /** Somebody has logged in or out since. */
  isOfOtherLogin: boolean
}
const IN_TIME: Answer = { hasLeft: false, isOfOtherLogin: false }
let answer = IN_TIME

export const answerNow = (): Readonly<Answer> => answer

/** Runs a step of dealing with an answer. */
export function dealWith<T>(next: Answer, step: () => T): T {
  const outer = answer
  answer = next
  try {
    return step()
  } finally {
    answer = outer
  }
}

/** For the few answers that concern the user on whichever screen they are. */
export const wherever = <T>(action: () => T) => dealWith({ ...answer, hasLeft: false }, action)

/** Ends all that an answer would still do. */
export class TooLate extends Error {}

/** For whatever logs in or out: an answer does so only while nobody else has. */
export function checkLogin() {
  if (answer.isOfOtherLogin) throw new TooLate('Somebody else has logged in or out')
}
/** For whatever makes another patient the current one. */
export function checkPlace() {
  checkLogin()
  if (answer.hasLeft) throw new TooLate('The user has gone elsewhere')
}
