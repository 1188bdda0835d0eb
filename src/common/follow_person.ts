import { followOwner } from './owner'

/**
 * For what a screen holds of a person besides records, such as drafts and pictures: `forget` runs in the very moment
 * in which account, hospital or patient become others, `load` once the screen is on show.
 */
export const followPerson = (follow: { forget: () => void; load?: () => void }) =>
  followOwner('person', follow)
