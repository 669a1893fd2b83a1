import { expect, it, vi } from 'vitest'
import { useDialogs } from '../../../../site/testing'
import { $http2, headers } from '@/global/request/http2'
import { Model } from './model'
import { like, toggle } from './toggle'

const none = { bIsLiked: false, iTotalLike: 3, bIsDisliked: false, iTotalDislike: 1 }
const liked = { ...none, bIsLiked: true }
const disliked = { ...none, bIsDisliked: true }

it.each([
  [none, 'like/like', { bIsLiked: true, iTotalLike: 4 }],
  [liked, 'like/unlike', { bIsLiked: false, iTotalLike: 2 }],
  [disliked, 'like/like', { bIsLiked: true, iTotalLike: 4, bIsDisliked: false, iTotalDislike: 0 }],
  [{ ...liked, bCanDislike: 1 }, 'like/unlike', { bIsLiked: false, iTotalLike: 2 }],
])('a like of %o asks for %s', async (before, api, after) => {
  const item = Model.from({ id: 7, ...before })
  const post = vi.spyOn($http2, 'post').mockResolvedValue({ error_code: 1, error_message: 'No' })
  const { alert } = useDialogs()

  const done = toggle(item, like)
  expect(item).toMatchObject(after)
  await done
  expect(post.mock.calls.map(call => call[0])).toEqual([api])
  expect(item).toMatchObject(before)
  expect(alert).toHaveBeenCalledTimes(1)
  vi.restoreAllMocks()
})

it('ends as the site does after three quick taps, whatever became of the first', async () => {
  const item = Model.from({ id: 7, ...none })
  const answers: ((reply: object) => void)[] = []
  const post = vi.spyOn($http2, 'post').mockImplementation(() => new Promise(done => answers.push(done)))
  useDialogs()

  const taps = [1, 2, 3].map(() => toggle(item, like))
  for (const reply of [{ error_code: 1 }, {}, { iTotalLike: null }]) {
    await expect.poll(() => answers).toHaveLength(1)
    expect(item.isLiked()).toBe(true)
    answers.pop()!(reply)
  }
  await Promise.all(taps)
  expect(post.mock.calls.map(call => call[0])).toEqual(['like/like', 'like/unlike', 'like/like'])
  expect(item).toMatchObject({ bIsLiked: true, iTotalLike: 4 })
  vi.restoreAllMocks()
})

it('sends no tap in the session of somebody else', async () => {
  const item = Model.from({ id: 7, ...none })
  let answer = (_reply: object) => {}
  const post = vi.spyOn($http2, 'post').mockReturnValue(new Promise(done => (answer = done)))
  const taps = [1, 2].map(() => toggle(item, like))
  headers.token = 'other'
  answer({})
  await Promise.all(taps)
  expect(post).toHaveBeenCalledTimes(1)
  headers.token = ''
  vi.restoreAllMocks()
})
