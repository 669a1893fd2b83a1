import { markRaw, onScopeDispose, watch } from 'vue'
import { BaseController } from '@/global/base/base-controller'
import type { Id, Text } from '@/global/request/values'
import { whileScreenOpen } from '@/global/visit/while-open'
import { toMediaAddress } from '@/global/device/browser'

export interface Song {
  iSongId?: Id
  sTitle?: Text
  sSongPath?: string
}

/** Why another song starts: the current one has ended, or the member has tapped a button. */
type Step = 'end' | 'next' | 'previous'

const randomBelow = (count: number) => Math.floor(Math.random() * count)

const getSongKey = (song?: Song) => song?.iSongId ?? song?.sTitle

/** Plays a list of songs one after another, until its screen closes. */
export class Player extends BaseController {
  place = 0
  isPlaying = false
  /** The song can't be played. Nothing else plays until the member taps. */
  isBroken = false
  isShuffling = false
  time = 0
  duration = 0
  /** `onChange` has just got the last song of the list, so it doesn't get that again when the song ends. */
  private isLastReported = false
  /** The id or title of the song that plays. With it, the song is found again after the list has changed. */
  private playingKey?: unknown
  private readonly audio = markRaw(new Audio())

  /**
   * `onChange` gets each song that starts, except the first. If the list has only one song, it's reported when it ends. The
   * last song isn't reported twice in a row, unless the member has tapped "Play" or "Pause" in between.
   */
  constructor(
    private readonly getSongs: () => Song[],
    private readonly onChange: (song: Song) => void,
    public isRepeating = false,
  ) {
    super()
    const { audio } = this
    audio.volume = 0.8
    audio.onplay = () => (this.isPlaying = true)
    audio.onpause = () => (this.isPlaying = false)
    audio.onended = () => this.changeSong('end')
    audio.ontimeupdate = () => (this.time = audio.currentTime)
    audio.ondurationchange = () => (this.duration = Number.isFinite(audio.duration) ? audio.duration : 0)
    // Only this event tells for sure that a song can't be played. `play` also rejects if another song is chosen soon after,
    // and `paused` stays false for a broken song.
    audio.onerror = () => Object.assign(this, { isBroken: true, isPlaying: false })
    // Pauses when the member leaves the screen, and doesn't play on when they return.
    whileScreenOpen(() => () => audio.pause())
    onScopeDispose(() => {
      audio.pause()
      // An empty `src` would trigger `onerror`.
      audio.removeAttribute('src')
      audio.load()
    })
    watch(getSongs, this.updatePlace)
    this.startSong()
  }

  /** After the list has changed, the current song plays on. If it was removed, the song that is now in its place follows. */
  private updatePlace(songs: Song[]): void {
    const isCurrent = (song?: Song) => getSongKey(song) === this.playingKey
    // The song may be in the list twice, so its old place is checked first.
    const place = isCurrent(songs[this.place]) ? this.place : songs.findIndex(isCurrent)
    if (place >= 0) {
      this.place = place
      return
    }
    this.place = Math.min(this.place, songs.length - 1)
    if (!songs.length) return
    const wasPlaying = this.isPlaying
    this.startSong()
    if (!wasPlaying) this.audio.pause()
  }

  get song(): Song | undefined {
    return this.getSongs()[this.place]
  }

  togglePlaying(): void {
    const { audio } = this
    this.isLastReported = false
    if (this.isBroken) this.startSong()
    else if (this.isPlaying) audio.pause()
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
    // For a list of one song. Otherwise the last song was already reported when it started.
    else if (step === 'end') this.reportSong()
  }

  /** Returns the place of the song that follows, or undefined if none does. */
  private findPlace(step: Step): number | undefined {
    const { place, isShuffling } = this
    const { length } = this.getSongs()
    const isLast = place === length - 1
    if (step === 'end' && isLast && this.isRepeating) return 0
    if (isShuffling && step === 'end') return randomBelow(length)
    // A tap on a button must lead to a different song. So it goes on by at least one place, but not all the way around.
    if (isShuffling) return length > 1 ? (place + 1 + randomBelow(length - 1)) % length : 0
    if (step === 'previous') return place > 0 ? place - 1 : undefined
    if (!isLast) return place + 1
    return step === 'next' ? 0 : undefined
  }

  private reportSong(): void {
    const isLast = !this.isShuffling && this.place === this.getSongs().length - 1
    const wasReported = isLast && this.isLastReported
    if (!wasReported) this.onChange(this.song!)
    this.isLastReported = isLast
  }

  private startSong(): void {
    this.isBroken = false
    this.playingKey = getSongKey(this.song)
    this.time = this.duration = 0
    this.audio.src = toMediaAddress(this.song?.sSongPath) ?? ''
    this.resume()
  }
  private resume(): void {
    if (!this.closed) this.audio.play().catch(() => {})
  }
}
