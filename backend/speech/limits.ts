// Every limit that decides whether a reading counts, with what was measured for it: on synthetic voices from 64 to 380 Hz and, for
// the first, on two women. No child was among them. So each limit leaves room, and the log tells how real readings lie to it.

/** Seconds. The app stops after four minutes. */
export const LONGEST_RECORDING = 5 * 60

/** Nobody could read more in that time, and comparing takes as long as text and recording together are. */
export const LONGEST_TEXT = 2000

/** Decibels below full scale. Softer vowels can't be judged; a phone held normally gives -15 to -30. */
export const AUDIBLE = -50
export const TOO_SOFT = -45

/**
 * How far a reading must stand out from other texts to be taken for its own, in standard deviations, for so many syllables.
 * Right readings of 20 syllables: lowest 2.3, median 10; of 107: lowest 6.1, median 23. Other texts: 98 in 100 lie below, whatever
 * their length. Shorter ones tell much less: a deep voice with a tongue twister of 14 came to 1.2.
 */
export const ownText = (syllables: number) => syllables < 20 ? syllables ** 2 / 200 : 2 + (syllables - 20) / 100

/** By how much more another text of the textbooks has to fit to be taken for what was read. For right readings none fitted better than their own. */
export const CLEARLY_ANOTHER = 3

/** Who uses other tones than the text's still reads this text. So it may be compared without them, but then has to stand out that much more. */
export const SECOND_CHANCE = 1

/**
 * By the ear a text has to stand out that much more: right ones came to 5 and more there, with somebody talking in the room to 2.6 and
 * more, and short ones with every second character wrong to 2 to 4.
 */
export const BY_EAR = 1.5

/** Decibels by which the vowels of a reading differ. Any text has 6 and more, in a very loud room 4; "la la la" has 1. */
export const DIFFERENT_VOWELS = 2.5

/** A text with fewer finals may be read with one vowel: "mā má mǎ mà". */
export const SEVERAL_FINALS = 3

/** Semitones by which a voice slides within a vowel. The flattest of 3,100 readings had 0.12, steady beeps have 0.05 at most. */
export const SLIDING = 0.08

/**
 * Each half of a text is judged by itself, too. It was replaced by something else if another text clearly fits better there, or if a
 * character is missing and the half stands out less than this part of what the other half does. Right readings came to 0.19 and
 * more; the lowest was a very deep voice, and children may be as hard to understand. With 0.25 more wrong halves would be found.
 * Shorter texts tell too little.
 */
export const WRONG_HALF = 0.15
export const ENOUGH_TO_HALVE = 20

/** With fewer syllables nothing is known of the voice: neither how high it is nor how its vowels sound. */
export const ENOUGH_TO_KNOW_A_VOICE = 4

/** Characters. What has more is a text, which is compared with others. */
export const LONGEST_WORD = 4

/** Fewer syllables can't tell: ten do in a quiet room, five don't. */
export const ENOUGH_SYLLABLES = 10
/** Ten syllables are often heard as twelve, as long ones seem to be two. */
export const ENOUGH_HEARD = 12

/**
 * How much the syllables of a text differ, against the textbooks. Poems have 0.72 and more; below 0.6 are the tongue twisters
 * and pinyin exercises in which one syllable is like the next, and where honest readings fell below the limit above.
 */
export const ENOUGH_VARIETY = 0.6

/** Decibels between loud and quiet moments. In louder rooms other voices pass for the reader's, and right readings fail. */
export const QUIET_ROOM = 20

/**
 * Decibels by which the loudest moments stand out where a word or a single line is read. In mere noise, from a hiss to a deep rumble, it's
 * 1.4 at most, also with a tap on the phone; with somebody who reads 5 dB louder than that, 3.9 and more. Longer texts aren't known in noise.
 */
export const MERE_NOISE = 3

/**
 * Decibels by which a syllable may be softer than the reader's middle one to be the reader's, too. With more, any talk in the room has one that fits a
 * single character; with 6 or 8, 3 to 5 in 100 right characters fail after a louder "嗯…".
 */
export const AS_LOUD = 10

/** How closely the voice follows the tones (see `liveliness`). Good readers 0.6 and more, one tone throughout -0.1 to 0.1. */
export const LIVELY = 0.35

/**
 * By how much another syllable has to fit better than the expected one, as a logarithm, for the ear to doubt a single character, and
 * to be certain. On a speaker whom it had never heard, also as a child and by telephone, 16 in 1,000 right ones lay above the first value
 * and 4 above the second, and 64 and 48 in 100 others.
 */
export const ANOTHER_SYLLABLE = [10, 13] as const

/**
 * The same for a word of several characters, which is looked for as a whole: so much for each of them. Of 270 right ones by such a speaker,
 * also as a small child and as a father, none lay above, and of as many others 176. The app's own 393 came to 2.2 at most.
 */
export const ANOTHER_WORD = 6

/** Where more of a text than this part wasn't found, the ear is asked, as it is before a refusal. Some right readings by high voices were only half found. */
export const MUCH_LEFT_OUT = 1 / 3

/** How much better another tone must fit to be called the heard one. Then 6 of 100 right tones are blamed, and 6 of 10 wrong ones found. */
export const OTHER_TONE = 1.5
