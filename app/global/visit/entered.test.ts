import { effectScope } from 'vue'
import { expect, it, onTestFinished } from 'vitest'
import { useDialogs } from '../../../site/testing'
import { $history, router } from '@/global/navigation/router'
import { sessionEnds } from '@/global/session/session'
import { keepEntered } from './entered'
import { visits } from './while-open'

const screen = { render: () => '' }
router.addRoute({ path: '/list', component: screen })
for (const path of ['/item/1', '/item/2']) router.addRoute({ path, component: screen, meta: { history: false } })

const LONG = 'Everything that happened on the way to the top'
const open = (path: string) => router.push(path)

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

/** Opens an item whose box the member writes in. */
async function write(entered: unknown) {
  await open('/list')
  await open('/item/1')
  const box = { entered, isSending: false }
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const { markSaved } = scope.run(() =>
    keepEntered({
      name: 'box',
      read: () => box.entered,
      write: entered => (box.entered = entered),
      isOnItsWay: () => box.isSending,
    }),
  )!
  return { box, visit: visits.value[0], markSaved }
}
const isBack = async (visit?: number) => {
  await open('/item/1')
  return visits.value[0] === visit
}

it.each([
  ['a text', 'Hi', true],
  ['one of several', ['', 'Hi'], true],
  ['an empty box', ['', undefined], false],
])('goes on with %s after something has led away', async (_what, entered, stays) => {
  const { visit } = await write(entered)
  await open('/item/2')
  expect(visits.value[0]).not.toBe(visit)
  expect(visits.value.includes(visit!)).toBe(stays)
  expect(await isBack(visit)).toBe(stays)
})

it('drops it on the way back, a longer text or a photo only after a question', async () => {
  const { ask } = useDialogs()
  const short = await write('Hi')
  await goBack()
  expect(await isBack(short.visit)).toBe(false)
  expect(ask).not.toHaveBeenCalled()

  for (const entered of [['Hi', LONG], { photos: ['blob:http://localhost/1'] }]) {
    ask.mockClear()
    const { visit } = await write(entered)
    ask.mockResolvedValueOnce(false)
    await goBack()
    expect([router.currentRoute.value.path, visits.value[0]]).toEqual(['/item/1', visit])
    await goBack()
    expect([router.currentRoute.value.path, ask.mock.calls.length]).toEqual(['/list', 2])
    expect(await isBack(visit)).toBe(false)
  }
})

it('leaves the form to the next one while the site has yet to answer, and comes back if that refuses it', async () => {
  const { ask } = useDialogs()
  const { box, visit } = await write(LONG)
  box.isSending = true
  await goBack()
  expect(await isBack(visit)).toBe(false)
  const next = await write('Another')
  expect(next.visit).not.toBe(visit)
  await open('/item/2')
  box.isSending = false
  expect(await isBack(next.visit)).toBe(true)
  next.box.entered = ''
  await open('/list')
  expect(await isBack(visit)).toBe(true)
  await open('/list')
  box.entered = ''
  expect(await isBack(visit)).toBe(false)
  expect(ask).not.toHaveBeenCalled()
})

it('stays on its screen while it changes what the site has', async () => {
  const { box, visit, markSaved } = await write('Old')
  markSaved()
  Object.assign(box, { entered: 'New', isSending: true })
  await open('/list')
  expect(await isBack(visit)).toBe(true)
})

it('ends with the session', async () => {
  const { visit } = await write(LONG)
  await open('/list')
  sessionEnds.emit()
  expect(await isBack(visit)).toBe(false)
})
