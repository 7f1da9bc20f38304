// What several arcade games sound like, as paths that the runtime plays.

export const MUSIC = '/assets/teach/pc/MP3/happy-ukulele.mp3'
export const RIGHT = '/yy-static/mp3/game/xxl_right.mp3'
export const WRONG = '/yy-static/mp3/game/xxl_error_new.mp3'
/** A level or a battle was won. */
export const WON = '/assets/teach/pc/MP3/xmgh_win.mp3'
/** A game is over, or lost. */
export const OVER = '/assets/teach/pc/MP3/zhfs_end.mp3'
