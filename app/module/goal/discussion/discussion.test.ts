import { effectScope } from 'vue'
import { expect, it, onTestFinished, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { itemDeleted } from '@/global/base/item/item-events'
import type { Thread } from '@/global/ui/thread/thread'
import { createCheckpointThread } from './checkpoint-message'
import { createDiscussionThread } from './discussion-message'

const getIds = ({ items }: { items: { getId: () => unknown }[] }) => items.map(item => item.getId())
/** What a thread requests, in all orders: an older page, the storing of a new message, and the messages of others. */
const orders = [
  ['page', 'post', 'news'],
  ['page', 'news', 'post'],
  ['post', 'page', 'news'],
  ['post', 'news', 'page'],
  ['news', 'page', 'post'],
  ['news', 'post', 'page'],
] as const

let close = () => {}

/**
 * Runs `make` on a screen of its own, which closes at the next call or at the end of the test. An open thread keeps asking
 * the site for new messages.
 */
function open<T>(make: () => T): T {
  close()
  const screen = effectScope()
  close = () => screen.stop()
  onTestFinished(close)
  return screen.run(make)!
}

/** Creates a site on which `ask`, `write` and `read` act for another member. `read` returns the ids of all messages. */
function useOthers() {
  const site = mockSite()
  const token = site.signIn(site.members[1]!)
  const ask = (api: string, data: object) => site.handle({ api, method: 'POST', token, data }) as Promise<any>
  return {
    site,
    ask,
    write: (about: object) => ask('goal/discussionAdd', { ...about, sBody: 'Me, too' }),
    read: async (about: object) =>
      (await ask('goal/discussionUserFetch', { ...about, iLimit: 999 })).map((row: any) => row.id),
  }
}

it.each(orders)(
  'lists all messages once and in order if it requests %s, %s and %s, whatever response comes first',
  async (...sent) => {
    const about = { iId: '901', sType: 'goal_team' }
    for (const answered of orders) {
      const { site, write, read } = useOthers()
      const thread = open(() => createDiscussionThread(about))
      await thread.loadMore()
      const last = getIds(thread).at(-1)
      await write(about)

      // Holds back the responses, and then releases them in the order of `answered`.
      const fetchAtOnce = fetch
      const releases: (() => void)[] = []
      vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
        const reply = await fetchAtOnce(...request)
        await new Promise<void>(done => void releases.push(done))
        return reply
      })
      const run = {
        page: thread.loadMore,
        post: () => thread.postMessage('And me'),
        news: thread.loadNewMessages,
      }
      const running = []
      for (const step of sent) {
        running.push(run[step]())
        await expect.poll(() => releases, { interval: 1 }).toHaveLength(running.length)
      }
      for (const step of answered) {
        releases[sent.indexOf(step)]!()
        await running[sent.indexOf(step)]
      }
      vi.stubGlobal('fetch', fetchAtOnce)
      await write(about)
      await thread.loadNewMessages()

      // Two pages of ten messages, and the three new ones.
      expect(getIds(thread)).toEqual((await read(about)).slice(-23))
      expect(thread.items.filter(message => message.isMine && message.getBody() === 'And me')).toHaveLength(1)
      expect(site.asked('goal/discussionGetNew')[0]!.iLastId).toBe(String(last))
    }
  },
)

it('shows the first message of a thread that was empty, if somebody else writes it', async () => {
  const about = { iId: '902', sType: 'goal_team' }
  const { write, read } = useOthers()
  const thread = open(() => createDiscussionThread(about))
  await thread.loadMore()
  await write(about)
  await thread.loadNewMessages()
  expect(getIds(thread)).toEqual(await read(about))
})

it('asks for no later messages in an empty thread, and shows what others wrote before the member’s first one', async () => {
  const about = { iId: '902', sType: 'goal_team' }
  const { site, write, read } = useOthers()
  const { alert } = mockDialogs()
  const thread = open(() => createDiscussionThread(about))
  await thread.loadMore()
  expect(thread.noItems).toBe(true)
  await thread.loadNewMessages()
  expect(site.asked('goal/discussionGetNew')).toEqual([])

  expect(await thread.postMessage('  ')).toBe(false)
  expect(alert).toHaveBeenCalledWith('Please enter your comment')
  await write(about)
  expect(await thread.postMessage(' First ')).toBe(true)
  expect(site.asked('goal/discussionAdd')[1]).toEqual({ ...about, sBody: ' First ' })
  await thread.loadNewMessages()
  const [other, first] = await read(about)
  expect(getIds(thread)).toEqual([other, first])

  await write(about)
  expect(await thread.postMessage('Second')).toBe(true)
  site.next('goal/discussionGetNew', 'lose')
  site.next('goal/discussionGetNew', 'refuse')
  // After failures, the thread asks less and less often.
  for (const hasWorked of [false, false, true]) expect(await thread.loadNewMessages()).toBe(hasWorked)
  expect(site.asked('goal/discussionGetNew').map(({ iLastId }) => iLastId)).toEqual(Array(3).fill(String(first)))
  expect(getIds(thread)).toEqual(await read(about))
  await thread.refresh()
  expect(site.asked('goal/discussionUserFetch').map(({ iMaxId }) => iMaxId)).toContain(other)
  expect(alert).toHaveBeenCalledOnce()
})

it.each([3, 25, 80])('misses no message after others have twice written %s of them in the meantime', async count => {
  const about = { iId: '901', sType: 'goal_team' }
  const { site, write, read } = useOthers()
  const thread = open(() => createDiscussionThread(about))
  await thread.loadMore()
  for (let away = 1; away <= 2; away++) {
    // The replies to the first two requests come last: the newest page, and the older one to which the member is scrolling
    // up.
    let answer = () => {}
    const waiting = new Promise<void>(done => (answer = done))
    for (let i = 0; i < 2; i++) site.next('goal/discussionUserFetch', { change: page => waiting.then(() => page) })
    const loading = [thread.reloadNewestPage(), thread.loadMore()]
    for (let i = 0; i < count; i++) await write(about)
    await thread.reloadNewestPage()
    answer()
    await Promise.all(loading)
    await expect.poll(() => thread.isLoading).toBe(false)
    expect(getIds(thread)).toEqual((await read(about)).slice(-thread.items.length))
  }
  while (thread.canLoadMore) await thread.loadMore()
  expect(getIds(thread)).toEqual(await read(about))
})

it('shows the newest messages at the end of a conversation even if the site refuses the page before them', async () => {
  const about = { iId: '901', sType: 'goal_team' }
  const { site, write, read } = useOthers()
  const thread = open(() => createDiscussionThread(about))
  thread.setVisibleRows(
    () => thread.items.slice(-3),
    () => true,
  )
  await thread.loadMore()
  for (let i = 0; i < 25; i++) await write(about)
  const newest = (await read(about)).slice(-10)
  site.next('goal/discussionUserFetch', { change: page => page })
  site.next('goal/discussionUserFetch', 'refuse')
  await thread.reloadNewestPage()
  expect(getIds(thread)).toEqual(newest)
})

it('keeps the older messages that the member is reading, however many new ones arrive', async () => {
  const about = { iId: '901', sType: 'goal_team' }
  const { write, read } = useOthers()
  const thread = open(() => createDiscussionThread(about))
  await thread.loadMore()
  const known = getIds(thread)
  thread.setVisibleRows(() => thread.items.slice(0, 3))
  for (let i = 0; i < 80; i++) await write(about)
  await thread.reloadNewestPage()
  await thread.loadNewMessages()
  expect(getIds(thread).slice(0, known.length)).toEqual(known)
  expect(getIds(thread)).toEqual((await read(about)).slice(-thread.items.length))
})

it.each([1, 60])('updates an edited message and removes a deleted one above %i new ones', async added => {
  const about = { iId: '901', sType: 'goal_team' }
  const { ask, write } = useOthers()
  const thread = open(() => createDiscussionThread(about))
  await thread.loadMore()
  const [message] = thread.items
  await thread.loadMore()
  thread.setVisibleRows(() => [message!])
  for (let i = 0; i < added; i++) await write(about)
  await thread.loadNewMessages()
  await ask('goal/actionSave', { iId: message!.getId(), sBody: 'Better' })
  await thread['autoReload'].reloadIfOld(true)
  expect(message!.getBody()).toBe('Better')
  await ask('goal/discussionDelete', { iId: message!.getId() })
  await thread['autoReload'].reloadIfOld(true)
  expect(thread.items).not.toContain(message)
})

it('removes the oldest message and then the last one, if they were deleted without a response', async () => {
  const about = { iId: '902', sType: 'goal_team' }
  const { ask, write } = useOthers()
  for (let i = 0; i < 2; i++) await write(about)
  const thread = open(() => createDiscussionThread(about))
  thread.setVisibleRows(() => thread.items)
  await thread.loadMore()
  for (const left of [1, 0]) {
    await ask('goal/discussionDelete', { iId: thread.items[0]!.getId() })
    await thread['autoReload'].reloadIfOld(true)
    expect(thread.items).toHaveLength(left)
  }
})

it.each([1, 2])('removes the messages of a deleted page if %i pages were loaded', async pages => {
  const about = { iId: '901', sType: 'goal_team' }
  const { ask, read } = useOthers()
  const thread = open(() => createDiscussionThread(about))
  thread.setVisibleRows(() => thread.items)
  for (let page = 0; page < pages; page++) await thread.loadMore()
  const deleted = thread.items.slice(0, 10)
  for (const message of deleted) await ask('goal/discussionDelete', { iId: message.getId() })
  await thread['autoReload'].reloadIfOld(true)
  expect(getIds(thread)).toEqual((await read(about)).slice(-thread.items.length))
  expect(thread.noItems).toBe(false)
})

it('removes a new message that was deleted without a response before any page contained it', async () => {
  const { site } = useOthers()
  mockDialogs()
  const thread = open(() => createDiscussionThread({ iId: '901', sType: 'goal_team' }))
  await thread.loadMore()
  await thread.postMessage('Never mind')
  const message = thread.items.at(-1)!
  site.next('goal/discussionDelete', { change: () => undefined })
  await thread.send('goal/discussionDelete', { iId: message.getId() }, { record: message })
  await expect.poll(() => thread.items).not.toContain(message)
})

it('does not show a deleted message again if an earlier request is answered only after a reload', async () => {
  const about = { iId: '901', sType: 'goal_team' }
  const { site, ask } = useOthers()
  const thread = open(() => createDiscussionThread(about))
  await thread.loadMore()
  const message = thread.items.at(-1)!
  let answer = () => {}
  const waiting = new Promise<void>(done => (answer = done))
  site.next('goal/discussionUserFetch', { change: page => waiting.then(() => page) })
  const catchingUp = thread.reloadNewestPage()
  await ask('goal/discussionDelete', { iId: message.getId() })
  itemDeleted.emit(message)
  await thread['autoReload'].reloadIfOld(true)
  answer()
  await catchingUp
  expect(getIds(thread)).not.toContain(message.getId())
})

it('keeps a new message after all others on the newest page were deleted', async () => {
  const { ask } = useOthers()
  const thread = open(() => createCheckpointThread('1', '51', 'Why?'))
  for (let i = 0; i < 10; i++) await ask('goal/postCheckpoint', { iId: '51', sBody: 'Me, too' })
  for (let pages = 0; pages < 2; pages++) await thread.loadMore()
  for (const message of thread.items.slice(-10)) {
    await ask('goal/discussionDelete', { iId: message.getId() })
    itemDeleted.emit(message)
  }
  await thread.postMessage('Hello')
  await thread.reloadNewestPage()
  expect(thread.items.at(-1)!.getBody()).toBe('Hello')
})

it('loads the newest messages of a checkpoint, then older ones, and shows what others wrote before the member’s own', async () => {
  const { site, ask } = useOthers()
  const thread = open(() => createCheckpointThread('1', '51', 'Why?/#'))
  await thread.loadMore()
  await thread.loadMore()
  const data = { iLimit: 10, iTeamId: '1', seriesId: '51', sAction: 'more' }
  const iMaxId = getIds(thread)[0]
  expect(site.asked('goal/checkpointTeamDetailFetch')).toEqual([
    { ...data, iMaxId: 0 },
    { ...data, iMaxId },
  ])
  expect(thread.items.map(({ isMine }) => isMine)).toEqual([false, true, false, true])
  await ask('goal/postCheckpoint', { iId: '51', sBody: 'Me, too' })
  await thread.postMessage('<b>Yes</b>')
  await expect.poll(() => thread.items.map(item => item.getBody()).slice(-2)).toEqual(['Me, too', '<b>Yes</b>'])
  expect(site.asked('goal/postCheckpoint').slice(1)).toEqual([
    { iId: '51', sSubject: 'Why?/#', sBody: '<b>Yes</b>', sub_object_id: '51', sub_object_type: 'goal_series' },
  ])
})

it.each([
  ['goal/discussionAdd', () => createDiscussionThread({ iId: '901', sType: 'goal_team' })],
  ['goal/postCheckpoint', () => createCheckpointThread('1', '51', 'Why?')],
])('loads a new message if the response to %s lacks it', async (api, make) => {
  const site = mockSite()
  const { alert } = mockDialogs()
  const thread = open<Thread<any>>(make)
  await thread.loadMore()
  site.next(api, { change: () => true })
  expect(await thread.postMessage('Hello')).toBe(true)
  await expect.poll(() => thread.items.at(-1)?.getBody()).toBe('Hello')
  expect(alert).not.toHaveBeenCalled()
})
