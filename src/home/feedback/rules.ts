// What the form takes, and the server.

export const MOST_IMAGES = 3
/** Characters. */
export const LONGEST = 200
