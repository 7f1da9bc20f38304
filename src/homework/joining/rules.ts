// What the app and the server know of names in a class.

/** Characters of a name that a family changes itself. */
export const LONGEST_NEW_NAME = 10
/** The codes with which a pupil is refused. */
export const NAME_TAKEN = 1001
export const JOINED_BEFORE = 1002
