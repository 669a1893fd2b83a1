import { createApp, effectScope, nextTick, reactive } from 'vue'
import { expect, it, onTestFinished, vi } from 'vitest'
import { mockDialogs } from '../../../site/testing'
import { device } from '@/global/device/state'
import { goBack as tapBack } from '@/global/navigation/navigation'
import { $history, router } from '@/global/navigation/router'
import { startSession } from '@/global/session/session'
import { discardOpenInputs, keepEntered, confirmLosingPhotos, windowKey } from './entered'
import { trackPickedPhoto, waitForExpectedPhotos } from './picks'

const screen = { render: () => '' }
router.addRoute({ path: '/list', component: screen })
router.addRoute({ path: '/lost', name: 'lost', component: screen })
for (const path of ['/item/1', '/item/2']) router.addRoute({ path, component: screen, meta: { history: false } })

const LONG = 'Everything that happened on the way to the top'
const PHOTO = 'blob:http://localhost/1'

let close = () => {}
/** Opens a screen with a text box, and destroys the previous one, as the app does with forms. */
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
])('puts back %s after a link has led away', async (_what, entered) => {
  const start = Array.isArray(entered) ? [] : typeof entered === 'object' ? {} : ''
  const box = await open<unknown>('/item/1', start)
  box.entered = entered
  expect((await open('/item/2', start)).entered).toEqual(start)
  expect((await open('/item/1', start)).entered).toEqual(entered)
  discardOpenInputs()
})

it('discards a text when the member goes back, but asks first for a longer one or a photo', async () => {
  const { ask } = mockDialogs()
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

it('asks only once if the member taps "Back" again while the keyboard is closing', async () => {
  const { ask } = mockDialogs()
  ask.mockImplementation(() => new Promise(done => setTimeout(done, 1000, true)))
  await open('/list')
  const box = await open('/item/1')
  box.entered = LONG
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  device.keyboardHeight = 300
  void tapBack()
  device.keyboardHeight = 0
  await vi.advanceTimersByTimeAsync(300)
  void tapBack()
  await vi.advanceTimersByTimeAsync(3000)
  expect([router.currentRoute.value.path, ask.mock.calls.length]).toEqual(['/list', 1])
})

it.each([
  ['puts back', 'a link leads away', () => router.push('/item/2'), { text: 'Tea', photo: PHOTO }],
  ['discards', 'the member goes back', goBack, { text: '', photo: '' }],
])('%s a text with a photo that is still loading when %s', async (_what, _when, leave, after) => {
  localStorage.clear()
  startSession({ token: 'sample-token', iUserId: 1 })
  let read = (_photo: string) => {}
  const photo = trackPickedPhoto(new Promise<string>(done => (read = done)))
  await open('/list')
  const start = { text: '', photo: '' }
  const box = await open('/item/1', start)
  box.entered = { text: 'Tea', photo: '' }
  void photo.then(path => (box.entered.photo = path!))
  await leave()
  close()
  vi.spyOn(document, 'hidden', 'get').mockReturnValueOnce(true)
  document.dispatchEvent(new Event('visibilitychange'))
  // The member comes back before the photo has loaded.
  const next = await open('/item/1', start)
  read(PHOTO)
  await waitForExpectedPhotos()
  await nextTick()
  expect(next.entered).toEqual(after)
  discardOpenInputs()
})

it('keeps what the member enters after they wanted to leave, if the screen stays open', async () => {
  const box = await open('/item/1')
  box.entered = 'Hi'
  // An iPhone can't close the app, for example.
  discardOpenInputs()
  box.entered = 'Hello'
  await open('/item/2')
  expect((await open('/item/1')).entered).toBe('Hello')
  discardOpenInputs()
})

it('keeps a text if going back fails because the last screen can not be loaded', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  mockDialogs()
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
  discardOpenInputs()
  vi.restoreAllMocks()
})

it('opens an empty form while the last one is being sent, and puts that back if the site refuses it', async () => {
  const { ask } = mockDialogs()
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
  discardOpenInputs()

  // The refused text is put back even if the next form is open already.
  const again = await open('/item/1')
  Object.assign(again, { entered: 'Hi', isSending: true })
  await open('/item/2')
  const empty = await open('/item/1')
  again.isSending = false
  await nextTick()
  expect(empty.entered).toBe('Hi')
  discardOpenInputs()
})

it('discards what is kept of a window together with the form under it, but keeps it on a screen without a form', async () => {
  const { ask } = mockDialogs()
  const inWindow = createApp({}).provide(windowKey, { getName: () => 'friend-picker' })
  async function openWindow() {
    const box = reactive({ ticked: [] as string[], isSending: false })
    const scope = effectScope()
    const keep = () =>
      keepEntered({
        name: 'friends',
        read: () => box.ticked,
        write: all => (box.ticked = all),
        isOnItsWay: () => box.isSending,
      })
    inWindow.runWithContext(() => scope.run(keep))!.markSaved()
    await nextTick()
    return { box, scope }
  }
  await open('/list')
  for (const [isForm, ticked, questions, isSending = false] of [
    [true, ['Ann'], 0],
    [true, [LONG], 1],
    [false, ['Ann'], 0],
    // The site may refuse what is being sent, so that isn't discarded.
    [true, [LONG], 0, true],
  ] as const) {
    await router.push('/item/1')
    if (isForm) await open('/item/1')
    else close()
    const { box, scope } = await openWindow()
    Object.assign(box, { ticked: [...ticked], isSending })
    await router.push('/item/2')
    scope.stop()
    await router.push('/item/1')
    if (isForm) await open('/item/1')
    await goBack()
    expect(ask).toHaveBeenCalledTimes(questions)
    ask.mockClear()
    box.isSending = false
    await router.push('/item/1')
    const next = await openWindow()
    expect(next.box.ticked).toEqual(isForm && !isSending ? [] : ticked)
    discardOpenInputs()
    next.scope.stop()
  }
})

it('shows the new version of a text while that is still being sent', async () => {
  const { ask } = mockDialogs()
  await open('/list')
  const box = await open('/item/1', 'Old')
  Object.assign(box, { entered: LONG, isSending: true })
  await open('/item/2')
  expect((await open('/item/1', 'Old')).entered).toBe(LONG)

  // Going back from the new version loses nothing, so the member isn't asked. Even if the site refuses it, it's still there.
  await goBack()
  expect(ask).not.toHaveBeenCalled()
  box.isSending = false
  expect((await open('/item/1', 'Old')).entered).toBe(LONG)
  discardOpenInputs()
})

it('keeps a refused text that the member had looked at in other forms while it was being sent, or changed there and discarded', async () => {
  const box = await open('/item/1', 'Old')
  Object.assign(box, { entered: 'New', isSending: true })
  for (const leave of [() => {}, discardOpenInputs]) {
    await open('/item/2')
    expect((await open('/item/1', 'Old')).entered).toBe('New')
    leave()
  }
  await open('/item/2')
  const later = await open('/item/1', 'Old')
  later.entered = 'Newer'
  await open('/item/2')
  expect((await open('/item/1', 'Old')).entered).toBe('Newer')
  discardOpenInputs()
  await open('/item/2')
  box.isSending = false
  expect((await open('/item/1', 'Old')).entered).toBe('New')
  discardOpenInputs()
})

it('moves a text to a new screen at the same address, and back to the first one once the new one is gone', async () => {
  await router.push('/list')
  $history.setRoot()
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

  await open('/item/2')
  $history.splice('/list')
  await goBack()
  await nextTick()
  expect([first.entered, isUnsaved()]).toEqual(['Hi', true])
  discardOpenInputs()
})

it('asks before the session ends if a photo would be lost', async () => {
  const { ask } = mockDialogs()
  const box = await open('/item/1')
  box.entered = PHOTO
  await open('/item/2')
  await confirmLosingPhotos()
  expect(ask).toHaveBeenCalledOnce()
  discardOpenInputs()
})
