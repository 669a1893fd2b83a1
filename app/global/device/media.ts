/** The video, sound or song that was started last. */
let playing: HTMLMediaElement | undefined

/** Pauses what was playing before. The music player calls this for its songs, because they aren't a part of the page. */
export function pauseOthers(started: HTMLMediaElement): void {
  if (playing !== started) playing?.pause()
  playing = started
}

document.addEventListener('play', ({ target }) => pauseOthers(target as HTMLMediaElement), true)

// Android's `MainActivity` sends this event (see `phone/complete.js`). An iPhone pauses by itself.
addEventListener('headphonesunplugged', () => playing?.pause())

/** Loads a file again that has failed to load, and returns to the time at which it has stopped. */
export function reloadMedia(media: HTMLMediaElement): void {
  const { currentTime } = media
  media.load()
  media.currentTime = currentTime
}
