import { markRaw, onScopeDispose, watch } from 'vue'
import { BaseController } from '@/global/base/base-controller'
import type { Id, Text } from '@/global/request/values'
import { whileScreenOpen } from '@/global/visit/while-open'
import { toMediaAddress } from '@/global/device/browser'
import { isRecent } from '@/global/device/clock'
import { pauseOthers } from '@/global/device/media'

export interface Song {
  iSongId?: Id
  sTitle?: Text
  sSongPath?: string
}

/** Why another song starts: the current one has ended, or the member has tapped a button. */
type Step = 'end' | 'next' | 'previous'

/** Identifies a song in its list. Songs of the basic music module come without an id. */
const getSongKey = (song?: Song) => song?.iSongId ?? song?.sTitle

/** How long after a gap in the network the music goes on by itself. Later, it would startle the member. */
const LONGEST_GAP = 5 * 60_000
/** The pause before the player tries again to play a broken song. */
const RETRY_PAUSE = 5000

/** Plays a list of songs one after another, until its screen closes. */
export class Player extends BaseController {
  /** The index of the current song in the list. */
  place = 0
  isPlaying = false
  /**
   * The song can't be played. The player tries again for some minutes, because it may only be a gap in the network. Nothing
   * else plays until the member taps.
   */
  isBroken = false
  isShuffling = false
  /** The position in the song, in seconds. */
  time = 0
  duration = 0
  /** `onChange` was called for the list's last song, and isn't called again before the member taps "Play" or "Pause". */
  private isLastReported = false
  private readonly audio = markRaw(new Audio())
  private retryTimer?: ReturnType<typeof setTimeout>
  /** When the song has failed for the first time. */
  private brokenSince = 0

  /**
   * `onChange` counts the plays. It's called when a song starts, and when the music ends after the last song. It isn't called
   * for the song with which the screen opens, nor twice in a row for the last song, unless the member has tapped "Play" or
   * "Pause" in between.
   */
  constructor(
    private readonly getSongs: () => Song[],
    private readonly onChange: (song: Song) => void,
    public isRepeating = false,
  ) {
    super()
    const { audio } = this
    audio.volume = 0.8
    audio.onplay = () => {
      // Until a broken song is heard again, its button says "Play".
      this.isPlaying = !this.isBroken
      pauseOthers(audio)
    }
    audio.onplaying = () => {
      this.isBroken = false
      this.isPlaying = true
    }
    audio.onpause = () => (this.isPlaying = false)
    audio.onended = () => this.changeSong('end')
    audio.ontimeupdate = () => (this.time = audio.currentTime)
    audio.ondurationchange = () => (this.duration = Number.isFinite(audio.duration) ? audio.duration : 0)
    // Only this event tells for sure that a song can't be played. `play` also rejects if another song is chosen soon after,
    // and `paused` stays false for a broken song.
    audio.onerror = () => {
      if (!this.isBroken) this.brokenSince = Date.now()
      this.isBroken = true
      this.isPlaying = false
      // Not with `Pace`, which waits while the app is in the background: most people listen with the phone in their pocket.
      this.retryTimer = setTimeout(this.continueAfterGap, RETRY_PAUSE)
    }
    // When the member returns to the screen, the song stays paused.
    whileScreenOpen(() => () => audio.pause())
    onScopeDispose(() => {
      audio.pause()
      // An empty `src` would trigger `onerror`.
      audio.removeAttribute('src')
      audio.load()
    })
    watch(getSongs, this.keepCurrentSong)
    this.startSong()
  }

  /** After the list was reloaded, the current song plays on. If it was removed, the song that is now in its place follows. */
  private keepCurrentSong(songs: Song[], oldSongs: Song[]): void {
    const currentKey = getSongKey(oldSongs[this.place])
    const isCurrent = (song?: Song) => getSongKey(song) === currentKey
    // The list may contain the song twice, so its old place is checked first.
    if (isCurrent(songs[this.place])) return
    const newPlace = songs.findIndex(isCurrent)
    if (newPlace >= 0) {
      this.place = newPlace
      return
    }
    this.place = Math.min(this.place, songs.length - 1)
    const wasPlaying = this.isPlaying
    this.startSong()
    if (!wasPlaying) this.audio.pause()
  }

  get song(): Song | undefined {
    return this.getSongs()[this.place]
  }

  togglePlaying(): void {
    this.isLastReported = false
    if (this.isBroken) {
      this.isBroken = false
      this.loadSong()
    } else if (this.isPlaying) this.audio.pause()
    else this.resume()
  }
  next(): void {
    this.changeSong('next')
  }
  previous(): void {
    this.changeSong('previous')
  }
  seek(time: number): void {
    this.time = this.audio.currentTime = time
  }

  /** Plays the song at this place of the list from its beginning, even if it's playing already. */
  playSongAt(place: number): void {
    this.place = place
    this.reportSong()
    this.startSong()
  }

  private changeSong(step: Step): void {
    const place = this.findPlace(step)
    if (place !== undefined) this.playSongAt(place)
    // The music has ended. `reportSong` does nothing if the last song was already reported when it started.
    else if (step === 'end') this.reportSong()
  }

  private get isAtEndOfList(): boolean {
    return this.place === this.getSongs().length - 1
  }

  /** Returns the place of the song that follows, or undefined if none does. */
  private findPlace(step: Step): number | undefined {
    const { place, isAtEndOfList } = this
    if (step === 'end' && isAtEndOfList && this.isRepeating) return 0
    if (this.isShuffling) return this.pickRandomPlace(step)
    if (step === 'previous') return place > 0 ? place - 1 : undefined
    if (!isAtEndOfList) return place + 1
    // A tap on "Next" leads from the last song to the first. Without a tap, the music ends there.
    return step === 'next' ? 0 : undefined
  }

  /** Draws a song at random. After a tap on a button it's a different one, if the list has any. */
  private pickRandomPlace(step: Step): number {
    const places = this.getSongs().map((_song, place) => place)
    const candidates = step === 'end' ? places : places.filter(place => place !== this.place)
    return candidates[Math.floor(Math.random() * candidates.length)] ?? this.place
  }

  private reportSong(): void {
    // While the songs are shuffled, others follow the last one of the list, so it's reported like any other.
    const isLast = this.isAtEndOfList && !this.isShuffling
    if (isLast && this.isLastReported) return
    this.isLastReported = isLast
    this.onChange(this.song!)
  }

  private startSong(): void {
    this.isBroken = false
    this.time = this.duration = 0
    this.loadSong()
  }
  private continueAfterGap(): void {
    // The song was paused if the member has left the screen, started a video or unplugged their headphones.
    if (!this.audio.paused && isRecent(this.brokenSince, LONGEST_GAP)) this.loadSong()
  }

  /** Plays the song from its beginning, or after a failure from where it has stopped. */
  private loadSong(): void {
    clearTimeout(this.retryTimer)
    // Without an address, `onerror` follows, and the song is shown as broken.
    this.audio.src = toMediaAddress(this.song?.sSongPath) ?? ''
    // Live streams have no duration, and always start with what is on now.
    if (this.duration) this.audio.currentTime = this.time
    this.resume()
  }
  private resume(): void {
    if (!this.closed) this.audio.play().catch(() => {})
  }
}
