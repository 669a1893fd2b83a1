import { markRaw, onScopeDispose, watch } from 'vue'
import { BaseController } from '@/global/base/base-controller'
import type { Id, Text } from '@/global/request/values'
import { whileOpen } from '@/global/visit/while-open'
import { readSource } from '@/global/device/browser'

export interface Song {
  iSongId?: Id
  sTitle?: Text
  sSongPath?: string
}

/** What moves on: a song that is over, or a tap. */
type Step = 'end' | 'next' | 'previous'

const draw = (count: number) => Math.floor(Math.random() * count)

const getName = (song?: Song) => song?.iSongId ?? song?.sTitle

/** Plays songs one after another until its screen closes. */
export class Player extends BaseController {
  place = 0
  isPlaying = false
  /** The song can't be played. Nothing else plays until the member taps. */
  isBroken = false
  isShuffling = false
  time = 0
  duration = 0
  private isLastTold = false
  private playing?: unknown
  private readonly audio = markRaw(new Audio())

  /** `tell` hears of each song that the first one gives way to, but of the last one only once. */
  constructor(
    private readonly getSongs: () => Song[],
    private readonly tell: (song: Song) => void,
    public isRepeating = false,
  ) {
    super()
    const { audio } = this
    audio.volume = 0.8
    audio.onplay = () => (this.isPlaying = true)
    audio.onpause = () => (this.isPlaying = false)
    audio.onended = () => this.move('end')
    audio.ontimeupdate = () => (this.time = audio.currentTime)
    audio.ondurationchange = () => (this.duration = Number.isFinite(audio.duration) ? audio.duration : 0)
    // `play` also fails when the next tap comes soon, and `paused` stays false.
    audio.onerror = () => Object.assign(this, { isBroken: true, isPlaying: false })
    whileOpen(() => () => audio.pause())
    onScopeDispose(() => {
      audio.pause()
      // An empty source would count as a broken one.
      audio.removeAttribute('src')
      audio.load()
    })
    watch(getSongs, this.follow)
    this.start()
  }

  /** What plays goes on when the list has changed, unless it's gone from there. */
  private follow(songs: Song[]): void {
    const isSame = (song?: Song) => getName(song) === this.playing
    // The list may have it twice.
    const place = isSame(songs[this.place]) ? this.place : songs.findIndex(isSame)
    this.place = place < 0 ? Math.min(this.place, songs.length - 1) : place
    if (place >= 0 || !songs.length) return
    const { isPlaying } = this
    this.start()
    if (!isPlaying) this.audio.pause()
  }

  get song(): Song | undefined {
    return this.getSongs()[this.place]
  }

  toggle(): void {
    const { audio } = this
    this.isLastTold = false
    if (this.isBroken) this.start()
    else if (this.isPlaying) audio.pause()
    else this.resume()
  }
  next(): void {
    this.move('next')
  }
  previous(): void {
    this.move('previous')
  }
  seek(time: number): void {
    this.time = this.audio.currentTime = time
  }

  /** Plays the song at that place, also the one that is playing. */
  choose(place: number): void {
    this.place = place
    this.note()
    this.start()
  }

  private move(step: Step): void {
    const place = this.findPlace(step)
    if (place !== undefined) this.choose(place)
    else if (step === 'end') this.note()
  }

  private findPlace(step: Step): number | undefined {
    const { place, isShuffling } = this
    const { length } = this.getSongs()
    const isLast = place === length - 1
    if (step === 'end' && isLast && this.isRepeating) return 0
    if (isShuffling && step === 'end') return draw(length)
    // A tap must bring a different song.
    if (isShuffling) return length > 1 ? (place + 1 + draw(length - 1)) % length : 0
    if (step === 'previous') return place > 0 ? place - 1 : undefined
    if (!isLast) return place + 1
    return step === 'next' ? 0 : undefined
  }

  private note(): void {
    const isLast = !this.isShuffling && this.place === this.getSongs().length - 1
    if (!isLast || !this.isLastTold) this.tell(this.song!)
    this.isLastTold = isLast
  }

  private start(): void {
    this.isBroken = false
    this.playing = getName(this.song)
    this.time = this.duration = 0
    this.audio.src = readSource(this.song?.sSongPath) ?? ''
    this.resume()
  }
  private resume(): void {
    if (!this.closed) this.audio.play().catch(() => {})
  }
}
