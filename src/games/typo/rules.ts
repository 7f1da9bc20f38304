// What holds for every hunt, in the app and on the server.

/** Seconds, where the level names none. */
export const ORDINARY_TIME = 240
/** Seconds for each wrong tap. */
export const PENALTY = 10
