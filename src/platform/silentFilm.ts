// While a film with sound plays, Safari keeps the screen on, even if the film is muted, but not if it loops.
// Nobody sees or hears this one: 20 black pictures and silence, by
//   ffmpeg -f lavfi -i color=black:s=16x16:r=1 -f lavfi -i anullsrc=r=8000:cl=mono -t 20 -map_metadata -1
//     -c:v libx264 -profile:v baseline -pix_fmt yuv420p -g 20 -bsf:v filter_units=remove_types=6 -c:a aac -b:a 8k
//     -fflags +bitexact -flags:v +bitexact -flags:a +bitexact -movflags +faststart silentFilm.mp4
import address from './silentFilm.mp4'

const TURNING_POINT = 10
/** Milliseconds. */
const BEFORE_GOING_ON = 1000

let film: HTMLVideoElement | undefined
let isWanted = false

/** To be called in answer to a tap: only then may the film start by itself later. */
export function readySilentFilm(): void {
  film ??= createFilm()
}

function createFilm(): HTMLVideoElement {
  const film = document.createElement('video')
  // Inside its page, and on no television that the phone is connected to.
  Object.assign(film, { muted: true, playsInline: true, disableRemotePlayback: true })
  film.ontimeupdate = () => {
    if (film.currentTime > TURNING_POINT) film.currentTime = 0
  }
  // A call, or a microphone that opens, may stop it.
  film.onpause = () => setTimeout(() => isWanted && playSilentFilm(), BEFORE_GOING_ON)
  film.load()
  return film
}

/** Goes on if it plays already. */
export function playSilentFilm(): void {
  isWanted = true
  film ??= createFilm()
  if (!film.src) film.src = address
  // If it may not start, the next tap tries again.
  film.play().catch(() => {})
}

/** A film that only pauses would still keep the screen on for a while. */
export function endSilentFilm(): void {
  isWanted = false
  film?.removeAttribute('src')
  film?.load()
}
