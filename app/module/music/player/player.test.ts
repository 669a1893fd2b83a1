import { effectScope, nextTick, shallowRef } from 'vue'
import { expect, it, onTestFinished, vi } from 'vitest'
import { device } from '@/global/device/state'
import { Player, type Song } from './player'

/** What the member taps, or the end of a song. A number is a tap on the row of that song. */
type Step = 'end' | 'next' | 'previous' | 'togglePlaying' | 'shuffle' | 'repeat' | number

function open(getSongs: () => Song[], onChange: (song: Song) => void = () => {}) {
  const { mock } = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
  vi.spyOn(HTMLMediaElement.prototype, 'pause').mockReturnValue()
  vi.spyOn(HTMLMediaElement.prototype, 'load').mockReturnValue()
  const scope = effectScope()
  onTestFinished(() => {
    scope.stop()
    vi.restoreAllMocks()
  })
  const player = scope.run(() => new Player(getSongs, onChange))!
  return { player, audio: mock.contexts[0] as HTMLAudioElement }
}

/** Returns the numbers of the songs that were reported, and of the one that plays in the end. */
function play(length: number, steps: Step[], random = 0) {
  vi.spyOn(Math, 'random').mockReturnValue(random)
  const songs = Array.from({ length }, (_, i) => ({ iSongId: i + 1, sSongPath: `/song/${i + 1}.wav` }))
  const reported: unknown[] = []
  const { player, audio } = open(
    () => songs,
    song => reported.push(song.iSongId),
  )
  for (const step of steps) {
    if (typeof step === 'number') player.playSongAt(step - 1)
    else if (step === 'end') audio.dispatchEvent(new Event('ended'))
    else if (step === 'shuffle') player.isShuffling = true
    else if (step === 'repeat') player.isRepeating = true
    else player[step]()
  }
  return { reported, plays: Number(/(\d+)\.wav$/.exec(audio.src)?.[1]) }
}

it.each<[what: string, length: number, steps: Step[], reported: number[], plays: number, random?: number]>([
  ['plays to the end of the list, and reports the last song once', 3, ['end', 'end', 'end', 'end'], [2, 3], 3],
  ['reports the last song again after a tap on "Play"', 3, [3, 'end', 'togglePlaying', 'end', 'end'], [3, 3], 3],
  ['reports the last song again after another one', 3, [3, 1, 3], [3, 1, 3], 3],
  ['reports a song again that is tapped again, except the last one', 3, [2, 2, 3, 3], [2, 2, 3], 3],
  ['reports the only song of a list when it ends', 1, ['end', 'end'], [1], 1],
  ['repeats a single song, and reports it once', 1, ['repeat', 'end', 'end', 'togglePlaying', 'end'], [1, 1], 1],
  ['goes on from the last song to the first after a tap on "Next"', 3, [3, 'next'], [3, 1], 1],
  ['goes back no further than to the first song', 3, [2, 'previous', 'previous'], [2, 1], 1],
  ['repeats the list', 3, ['repeat', 'end', 'end', 'end'], [2, 3, 1], 1],
  ['repeats the list from the first song, even if it is shuffled', 3, ['repeat', 'shuffle', 3, 'end'], [3, 1], 1, 0.9],
  ['shuffles on after the last song', 3, ['shuffle', 3, 'end', 'end'], [3, 2, 2], 2, 0.5],
  ['shuffles to another song after each tap', 3, ['shuffle', 'next', 'previous', 'next'], [2, 1, 2], 2],
  ['shuffles to another song, whichever is drawn', 3, ['shuffle', 'next', 'next'], [3, 2], 2, 0.9],
  ['shuffles a single song', 1, ['shuffle', 'next', 'end'], [1, 1], 1],
])('%s', (_what, length, steps, reported, plays, random) => {
  expect(play(length, steps, random)).toEqual({ reported, plays })
})

it.each([
  ['stays at its song when the list is reloaded, even if the list contains it twice', [1, 2, 1, 3], 2],
  ['finds its song in another place of the reloaded list', [3, 2, 4, 1], 3],
  ['goes on with the next song if its own was removed', [3, 2], 1],
])('%s', async (_what, reloaded, place) => {
  const toSongs = (ids: number[]) => ids.map(iSongId => ({ iSongId }))
  const songs = shallowRef(toSongs([1, 2, 1, 3]))
  const { player } = open(() => songs.value)
  player.playSongAt(2)
  songs.value = toSongs(reloaded)
  await nextTick()
  expect(player.place).toBe(place)
})

it.each([
  ['after a gap of a minute', 1, false, 1],
  ['not after a long gap', 60, false, 0],
  ['not if a video has paused it meanwhile', 1, true, 0],
])(
  'goes on by itself where the song has stopped, also in the background, %s',
  async (_when, minutes, isPaused, plays) => {
    vi.useFakeTimers()
    device.isInBackground = true
    onTestFinished(() => {
      vi.useRealTimers()
      device.isInBackground = false
    })
    const { audio } = open(() => [{ iSongId: 1, sSongPath: '/song/1.wav' }])
    const currentTime = { value: 90, writable: true }
    Object.defineProperties(audio, { paused: { value: false, writable: true }, duration: { value: 200 }, currentTime })
    for (const name of ['durationchange', 'timeupdate']) audio.dispatchEvent(new Event(name))
    const fail = async () => void audio.dispatchEvent(new Event('error'))
    vi.mocked(audio.play).mockImplementation(fail)
    await fail()
    Object.assign(audio, { paused: isPaused })
    await vi.advanceTimersByTimeAsync(minutes * 60_000)
    audio.currentTime = 0
    vi.mocked(audio.play).mockReset().mockResolvedValue()
    await vi.advanceTimersByTimeAsync(60_000)
    expect(audio.play).toHaveBeenCalledTimes(plays)
    expect(audio.currentTime).toBe(90 * plays)
  },
)

function startVideo() {
  const video = document.body.appendChild(document.createElement('video'))
  video.dispatchEvent(new Event('play'))
  video.remove()
}

it.each([
  ['a video starts', startVideo],
  ['headphones are unplugged from an Android phone', () => dispatchEvent(new Event('headphonesunplugged'))],
])('pauses the song when %s', (_what, happen) => {
  const { audio } = open(() => [{ iSongId: 1 }])
  audio.dispatchEvent(new Event('play'))
  const { mock } = vi.mocked(audio.pause).mockClear()
  happen()
  expect(mock.contexts).toEqual([audio])
})
