import { createApp, effectScope, nextTick, reactive } from 'vue'
import { expect, it, onTestFinished, vi } from 'vitest'
import { useDialogs } from '../../../site/testing'
import { $history, router } from '@/global/navigation/router'
import { sessionEnds, startSession } from '@/global/session/session'
import { dropEntered, keepEntered, confirmSignOut, windowKey } from './entered'
import { trackPick, waitForPicks } from './picks'

const screen = { render: () => '' }
router.addRoute({ path: '/list', component: screen })
router.addRoute({ path: '/lost', name: 'lost', component: screen })
for (const path of ['/item/1', '/item/2']) router.addRoute({ path, component: screen, meta: { history: false } })

const LONG = 'Everything that happened on the way to the top'
const PHOTO = 'blob:http://localhost/1'

/** Leads to a screen with a box. The one that was open is gone, as forms are. */
let close = () => {}
async function open<T = unknown>(path: string, saved?: T) {
  await router.push(path)
  close()
  const box = reactive({ entered: saved ?? ('' as T), isSending: false })
  const scope = effectScope()
  close = () => scope.stop()
  onTestFinished(close)
  const { markSaved } = scope.run(() =>
    keepEntered({
      name: 'box',
      read: () => box.entered,
      write: entered => (box.entered = entered),
      isOnItsWay: () => box.isSending,
    }),
  )!
  if (saved !== undefined) markSaved()
  await nextTick()
  return box
}

async function goBack() {
  const moved = new Promise(done => {
    const stop = router.afterEach(() => {
      stop()
      done(undefined)
    })
  })
  $history.back()
  await moved
}

it.each([
  ['a text', 'Hi'],
  ['one of several', ['', 'Hi']],
  ['a photo', { photo: PHOTO }],
])('has %s again after something has led away', async (_what, entered) => {
  const start = Array.isArray(entered) ? [] : typeof entered === 'object' ? {} : ''
  const box = await open<unknown>('/item/1', start)
  box.entered = entered
  expect((await open('/item/2', start)).entered).toEqual(start)
  expect((await open('/item/1', start)).entered).toEqual(entered)
  dropEntered()
})

it('drops it on the way back, a longer text or a photo only after a question', async () => {
  const { ask } = useDialogs()
  await open('/list')
  const short = await open('/item/1')
  short.entered = 'Hi'
  await goBack()
  expect((await open('/item/1')).entered).toBe('')
  expect(ask).not.toHaveBeenCalled()

  for (const entered of [LONG, PHOTO]) {
    ask.mockClear()
    await open('/list')
    const box = await open('/item/1')
    box.entered = entered
    ask.mockResolvedValueOnce(false)
    await goBack()
    expect([router.currentRoute.value.path, box.entered]).toEqual(['/item/1', entered])
    await goBack()
    expect([router.currentRoute.value.path, ask.mock.calls.length]).toEqual(['/list', 2])
    expect((await open('/item/1')).entered).toBe('')
  }
})

it.each([
  ['has', 'something has led away', () => router.push('/item/2'), { text: 'Tea', photo: PHOTO }],
  ['drops', 'the member has gone back', goBack, { text: '', photo: '' }],
])('%s a text with a photo that was still being read when %s', async (_what, _when, leave, after) => {
  startSession({ token: 'sample-token', iUserId: 1 })
  let read = (_photo: string) => {}
  const photo = trackPick(new Promise<string>(done => (read = done)))
  await open('/list')
  const start = { text: '', photo: '' }
  const box = await open('/item/1', start)
  box.entered = { text: 'Tea', photo: '' }
  void photo.then(path => (box.entered.photo = path))
  await leave()
  close()
  vi.spyOn(document, 'hidden', 'get').mockReturnValueOnce(true)
  document.dispatchEvent(new Event('visibilitychange'))
  // The member is back at once.
  const next = await open('/item/1', start)
  read(PHOTO)
  await waitForPicks()
  await nextTick()
  expect(next.entered).toEqual(after)
  dropEntered()
})

it('still has it where the way back leads to a screen that can not be reached', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  useDialogs()
  await open('/lost')
  const box = await open('/item/1')
  box.entered = LONG
  router.removeRoute('lost')
  router.addRoute({ path: '/lost', component: () => Promise.reject(new Error('No network')) })
  const failed = new Promise(done => router.onError(done))
  $history.back()
  await failed
  await open('/item/2')
  expect((await open('/item/1')).entered).toBe(LONG)
  dropEntered()
  vi.restoreAllMocks()
})

it('leaves the form to the next one while the site has yet to answer, and has it there again if that refuses', async () => {
  const { ask } = useDialogs()
  await open('/list')
  const box = await open('/item/1')
  Object.assign(box, { entered: LONG, isSending: true })
  await goBack()
  const next = await open('/item/1')
  expect(next.entered).toBe('')
  next.entered = 'Another'
  box.isSending = false
  await nextTick()
  expect(next.entered).toBe('Another')
  next.entered = ''
  await open('/item/2')
  expect((await open('/item/1')).entered).toBe(LONG)
  expect(ask).not.toHaveBeenCalled()
  dropEntered()

  // Also where the next one is open already.
  const again = await open('/item/1')
  Object.assign(again, { entered: 'Hi', isSending: true })
  await open('/item/2')
  const empty = await open('/item/1')
  again.isSending = false
  await nextTick()
  expect(empty.entered).toBe('Hi')
  dropEntered()
})

it('drops with a form what a link has left in a window over it, and nothing with another screen', async () => {
  const { ask } = useDialogs()
  const inWindow = createApp({}).provide(windowKey, { getName: () => 'friend-picker' })
  async function openWindow() {
    const box = reactive({ ticked: [] as string[] })
    const scope = effectScope()
    const keep = () => keepEntered({ name: 'friends', read: () => box.ticked, write: all => (box.ticked = all) })
    inWindow.runWithContext(() => scope.run(keep))!.markSaved()
    await nextTick()
    return { box, scope }
  }
  await open('/list')
  for (const [isForm, ticked, questions] of [
    [true, ['Ann'], 0],
    [true, [LONG], 1],
    [false, ['Ann'], 0],
  ] as const) {
    await router.push('/item/1')
    if (isForm) await open('/item/1')
    else close()
    const { box, scope } = await openWindow()
    box.ticked = [...ticked]
    await router.push('/item/2')
    scope.stop()
    await router.push('/item/1')
    if (isForm) await open('/item/1')
    await goBack()
    expect(ask).toHaveBeenCalledTimes(questions)
    ask.mockClear()
    await router.push('/item/1')
    const next = await openWindow()
    expect(next.box.ticked).toEqual(isForm ? [] : ticked)
    next.scope.stop()
  }
  dropEntered()
})

it('has the newest text while that is on its way to change what the site has', async () => {
  const box = await open('/item/1', 'Old')
  Object.assign(box, { entered: 'New', isSending: true })
  await open('/item/2')
  expect((await open('/item/1', 'Old')).entered).toBe('New')

  // The site refuses it after the member has gone back from there.
  dropEntered()
  await open('/item/2')
  box.isSending = false
  expect((await open('/item/1', 'Old')).entered).toBe('New')
  dropEntered()
})

it('moves on to where the same is opened anew, though a way back leads to the first one', async () => {
  await router.push('/list')
  const first = reactive({ entered: '' })
  const { isUnsaved } = keepEntered({
    name: 'box',
    read: () => first.entered,
    write: entered => (first.entered = entered),
  })
  await nextTick()
  first.entered = 'Hi'
  await open('/item/1')
  expect(isUnsaved()).toBe(true)
  expect((await open('/list')).entered).toBe('Hi')
  expect(isUnsaved()).toBe(false)
  dropEntered()
})

it('ends with the session, which a picked photo holds up', async () => {
  const { ask } = useDialogs()
  const box = await open('/item/1')
  box.entered = PHOTO
  await open('/item/2')
  await confirmSignOut()
  expect(ask).toHaveBeenCalledOnce()
  void trackPick(new Promise(() => {}))
  sessionEnds.emit()
  expect((await open('/item/1')).entered).toBe('')
  // What the next member sends doesn't wait for it.
  await waitForPicks()
})
