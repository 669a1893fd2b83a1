import { effectScope, nextTick, shallowRef } from 'vue'
import { expect, it, onTestFinished, vi } from 'vitest'
import { Player, type Song } from './player'

/** What the member taps, or the end of a song. A number is a tap on the row of that song. */
type Step = 'end' | 'next' | 'previous' | 'togglePlaying' | 'shuffle' | 'repeat' | number

function open(getSongs: () => Song[], tell: (song: Song) => void = () => {}) {
  const { mock } = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
  vi.spyOn(HTMLMediaElement.prototype, 'pause').mockReturnValue()
  vi.spyOn(HTMLMediaElement.prototype, 'load').mockReturnValue()
  const scope = effectScope()
  onTestFinished(() => {
    scope.stop()
    vi.restoreAllMocks()
  })
  const player = scope.run(() => new Player(getSongs, tell))!
  return { player, audio: mock.contexts[0] as HTMLAudioElement }
}

function play(length: number, steps: Step[], random = 0) {
  vi.spyOn(Math, 'random').mockReturnValue(random)
  const songs = Array.from({ length }, (_, i) => ({ iSongId: i + 1, sSongPath: `/song/${i + 1}.wav` }))
  const told: unknown[] = []
  const { player, audio } = open(
    () => songs,
    song => told.push(song.iSongId),
  )
  for (const step of steps) {
    if (typeof step === 'number') player.playSongAt(step - 1)
    else if (step === 'end') audio.dispatchEvent(new Event('ended'))
    else if (step === 'shuffle') player.isShuffling = true
    else if (step === 'repeat') player.isRepeating = true
    else player[step]()
  }
  return { told, plays: Number(/(\d+)\.wav$/.exec(audio.src)?.[1]) }
}

it.each<[what: string, length: number, steps: Step[], told: number[], plays: number, random?: number]>([
  ['plays on to the last song, whose end adds nothing', 3, ['end', 'end', 'end', 'end'], [2, 3], 3],
  ['tells of the last one again after a tap on play', 3, [3, 'end', 'togglePlaying', 'end', 'end'], [3, 3], 3],
  ['tells of the last one again after another', 3, [3, 1, 3], [3, 1, 3], 3],
  ['tells of a row that is tapped again, but of the last one once', 3, [2, 2, 3, 3], [2, 2, 3], 3],
  ['tells of a single song at its end', 1, ['end', 'end'], [1], 1],
  ['repeats a single song and tells of it once', 1, ['repeat', 'end', 'end', 'togglePlaying', 'end'], [1, 1], 1],
  ['goes on from the last to the first where somebody asks for it', 3, [3, 'next'], [3, 1], 1],
  ['goes no further back than to the first', 3, [2, 'previous', 'previous'], [2, 1], 1],
  ['repeats the list', 3, ['repeat', 'end', 'end', 'end'], [2, 3, 1], 1],
  ['repeats the list rather than shuffle it at its end', 3, ['repeat', 'shuffle', 3, 'end'], [3, 1], 1, 0.9],
  ['shuffles on from the last', 3, ['shuffle', 3, 'end', 'end'], [3, 2, 2], 2, 0.5],
  ['shuffles to another song for whoever taps', 3, ['shuffle', 'next', 'previous', 'next'], [2, 3, 1], 1],
  ['shuffles to another song, whichever is drawn', 3, ['shuffle', 'next', 'next'], [3, 2], 2, 0.9],
  ['shuffles a single song', 1, ['shuffle', 'next', 'end'], [1, 1], 1],
])('%s', (_what, length, steps, told, plays, random) => {
  expect(play(length, steps, random)).toEqual({ told, plays })
})

it('stays at its song when the list is read again, although that has it twice', async () => {
  const read = () => [1, 2, 1, 3].map(iSongId => ({ iSongId }))
  const songs = shallowRef(read())
  const { player } = open(() => songs.value)
  player.playSongAt(2)
  songs.value = read()
  await nextTick()
  expect(player.place).toBe(2)
})
