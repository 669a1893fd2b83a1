import { expect, it, vi } from 'vitest'
import { mockDialogs } from '../../../../site/testing'
import { $http2 } from '@/global/request/http2'
import { Refusal } from '@/global/request/reply'
import { keepItemsInSync } from './item-events'
import { Model } from './model'
import { dislike, like, toggle } from './toggle'

const none = { bIsLiked: false, iTotalLike: 3, bIsDisliked: false, iTotalDislike: 1 }
const liked = { ...none, bIsLiked: true }
const disliked = { ...none, bIsDisliked: true }

it.each([
  [like, none, 'like/like', { bIsLiked: true, iTotalLike: 4 }],
  [like, liked, 'like/unlike', { bIsLiked: false, iTotalLike: 2 }],
  [like, disliked, 'like/like', { bIsLiked: true, iTotalLike: 4, bIsDisliked: false, iTotalDislike: 0 }],
  [like, { ...liked, bCanDislike: 1 }, 'like/unlike', { bIsLiked: false, iTotalLike: 2 }],
  [dislike, liked, 'like/dislike', { bIsLiked: false, iTotalLike: 2, bIsDisliked: true, iTotalDislike: 2 }],
  [dislike, disliked, 'like/removedislike', { bIsDisliked: false, iTotalDislike: 0 }],
])('a tap on %o of %o sends %s', async (kind, before, api, after) => {
  const item = Model.from({ id: 7, ...before })
  const post = vi.spyOn($http2, 'post').mockRejectedValue(new Refusal('No'))
  const { alert } = mockDialogs()

  const done = toggle(item, kind)
  expect(item).toMatchObject(after)
  await done
  expect(post.mock.calls.map(call => call[0])).toEqual([api])
  expect(item).toMatchObject(before)
  expect(alert).toHaveBeenCalledTimes(1)
  vi.restoreAllMocks()
})

const save = { ...like, on: 'feed/save', off: 'feed/save' }

it.each([
  [like, like, 'like/unlike'],
  [like, dislike, 'like/dislike'],
  [save, save, 'feed/save'],
])(
  'has the same state as the server after three quick taps, even if the first one has failed',
  async (first, second, api) => {
    const item = Model.from({ id: 7, ...none })
    const answers: ((reply: object) => void)[] = []
    const post = vi.spyOn($http2, 'post').mockImplementation(() => new Promise(done => answers.push(done)))
    mockDialogs()

    const taps = [first, second, first].map(kind => toggle(item, kind))
    for (const reply of [new Refusal(), {}, { iTotalLike: null }]) {
      await expect.poll(() => answers).toHaveLength(1)
      expect(item.isLiked()).toBe(true)
      answers.pop()!(reply instanceof Error ? Promise.reject(reply) : reply)
    }
    await Promise.all(taps)
    expect(post.mock.calls.map(call => call[0])).toEqual([first.on, api, first.on])
    expect(item).toMatchObject({ ...liked, iTotalLike: 4 })
    vi.restoreAllMocks()
  },
)

it('rolls back to the last state that the server has saved, also after its screen was closed', async () => {
  const item = Model.from({ id: 7, ...none })
  vi.spyOn($http2, 'post').mockResolvedValueOnce({}).mockRejectedValueOnce(new Refusal())
  mockDialogs()
  await Promise.all([1, 2].map(() => toggle(item, like, { isClosed: () => true })))
  expect(item).toMatchObject({ ...liked, iTotalLike: 4 })
  vi.restoreAllMocks()
})

it('keeps the new state in all places while the server still sends the old one, and also counts the likes of others', async () => {
  const records = [1, 2].map(() => Model.from({ id: 7, sModelType: 'blog', ...none }))
  keepItemsInSync(() => records)
  const answers: ((reply: object) => void)[] = []
  vi.spyOn($http2, 'post').mockImplementation(() => new Promise(done => answers.push(done)))
  const taps = [0, 1, 0].map(i => toggle(records[i]!, like))
  for (const record of records) {
    record.replaceFields({ ...none, iTotalLike: 8 })
    expect(record).toMatchObject({ ...liked, iTotalLike: 9 })
    record.merge({ iTotalLike: 5 })
  }
  expect(records).toMatchObject(Array(2).fill({ ...liked, iTotalLike: 6 }))
  // The server has counted the first tap, but its response is still missing.
  records[0]!.replaceFields({ ...liked, iTotalLike: 6 })
  expect(records[0]).toMatchObject({ ...liked, iTotalLike: 6 })

  for (const i of taps.keys()) {
    await expect.poll(() => answers).toHaveLength(i + 1)
    answers[i]!({})
  }
  await Promise.all(taps)
  expect(records).toMatchObject(Array(2).fill({ ...liked, iTotalLike: 6 }))
  records[0]!.replaceFields(none)
  expect(records[0]).toMatchObject(none)
  vi.restoreAllMocks()
})

it('stays on in a list for which the server never sends whether it is on, also if that reloads before the response', async () => {
  const item = Model.from({ id: 7 })
  let answer = (_reply: object) => {}
  vi.spyOn($http2, 'post').mockReturnValue(new Promise(done => (answer = done)))
  const tap = toggle(item, like)
  item.replaceFields({ id: 7 })
  answer({})
  await tap
  item.replaceFields({ id: 7 })
  expect(item.isLiked()).toBe(true)
  vi.restoreAllMocks()
})

it('is turned off by a tap on the same item in another place', async () => {
  const records = [1, 2].map(() => Model.from({ id: 7, sModelType: 'blog', ...none }))
  keepItemsInSync(() => records)
  const post = vi.spyOn($http2, 'post').mockRejectedValue(new Refusal())
  mockDialogs()
  const taps = records.map(record => toggle(record, like))
  expect(post).toHaveBeenCalledTimes(1)
  await Promise.all(taps)
  expect(post.mock.calls.map(call => call[0])).toEqual(['like/like', 'like/unlike'])
  expect(records).toMatchObject([none, none])
  vi.restoreAllMocks()
})
