import { effectScope } from 'vue'
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { mockSite, restart } from '../../../site/testing'

const loadApp = () =>
  restart(async () => ({
    ...(await import('@/global/visit/end-session')),
    ...(await import('@/module/habit/habits')),
    ...(await import('./draft')),
  }))
let app: Awaited<ReturnType<typeof loadApp>>
beforeEach(async () => {
  localStorage.clear()
  app = await loadApp()
})

it('empties the sheet for the next text, and puts a refused text back as soon as the sheet is empty', async () => {
  const site = mockSite()
  app.mockDialogs()
  const scope = effectScope()
  const { newHabit, saveNewHabit } = scope.run(() => new app.Habits())!
  let refuse = () => {}
  const refusal = new Promise(done => (refuse = () => done({ error_code: 1 })))
  site.next('goal/habitAdd', { reply: refusal })
  // The same text can be sent twice, as in "ha" and "ha".
  const adding = ['Sing', 'Sing'].map(title => {
    newHabit.entered.title = title
    return saveNewHabit()
  })
  await expect.poll(() => newHabit.sendingTexts).toEqual(['Sing', 'Sing'])
  scope.stop()

  const next = new app.Habits()
  expect(next.newHabit.entered.title).toBe('')
  next.newHabit.entered.title = 'Draw'
  refuse()
  await Promise.all(adding)
  expect(next.newHabit.entered.title).toBe('Draw')
  await next.saveNewHabit()
  expect(next.newHabit.entered.title).toBe('Sing')
  expect(site.asked('goal/habitAdd').map(({ title }) => title)).toEqual(['Sing', 'Sing', 'Draw'])
})

it('puts a refused text back also when the member empties the sheet', async () => {
  const site = mockSite()
  app.mockDialogs()
  const { newHabit, saveNewHabit } = new app.Habits()
  newHabit.entered.title = 'Sing'
  site.next('goal/habitAdd', 'refuse')
  const adding = saveNewHabit()
  await expect.poll(() => newHabit.sendingTexts).toEqual(['Sing'])
  newHabit.entered.title = 'Draw'
  await adding
  app.endSession('')

  app = await loadApp()
  const { newHabit: next } = new app.Habits()
  await expect.poll(() => next.entered.title).toBe('Draw')
  next.entered.title = ''
  await expect.poll(() => next.entered.title).toBe('Sing')
})

it('puts back all texts in the next session, one after another', async () => {
  const site = mockSite()
  app.mockDialogs()
  const { newHabit, saveNewHabit } = new app.Habits()
  site.next('goal/habitAdd', 'lose')
  newHabit.entered.title = 'Sing'
  void saveNewHabit()
  await expect.poll(() => newHabit.sendingTexts).toEqual(['Sing'])
  newHabit.entered.title = 'Draw'
  app.endSession('')

  app = await loadApp()
  const { alert } = app.mockDialogs()
  const next = new app.Habits()
  expect(next.newHabit.entered.title).toBe('Sing')
  expect(alert.mock.calls.join()).toContain('“Sing” was being sent')
  await next.saveNewHabit()
  expect(next.newHabit.entered.title).toBe('Draw')
})

it('puts a text back after two months, because some members open the app that rarely', async () => {
  const { newHabit } = new app.Habits()
  newHabit.entered.title = 'Sing'
  app.endSession('')

  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60 * 24 * 3600_000 })
  onTestFinished(() => void vi.useRealTimers())
  app = await loadApp()
  expect(new app.Habits().newHabit.entered.title).toBe('Sing')
})

it('puts back all texts that an older version of the app has stored together', async () => {
  app.endSession('')
  const text = JSON.stringify([{ title: 'Sing' }, { title: 'Draw' }])
  const kept = { place: 'draft new habit', text, isOnItsWay: false, lacksFile: false, time: Date.now() }
  localStorage.setItem('entered', JSON.stringify({ 1: [kept] }))
  app = await loadApp()
  const { entered } = new app.Habits().newHabit
  expect(entered.title).toBe('Sing')
  entered.title = ''
  await expect.poll(() => entered.title).toBe('Draw')
})

it('sends nothing at a slow second tap, when the text box is already empty', async () => {
  const draft = app.useDraft('note')
  draft.entered.text = 'Well done'
  const send = vi.fn(async () => true)
  await Promise.all([draft.send(send), draft.send(send)])
  expect(send).toHaveBeenCalledOnce()
})
