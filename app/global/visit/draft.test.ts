import { effectScope } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import { endSession, startSession } from '@/global/session/session'
import { Habits } from '@/module/habit/habits'
import { useDraft } from './draft'

const signIn = () => startSession({ token: 'sample-token', iUserId: 1 })
beforeEach(signIn)
afterEach(endSession)

it('empties the sheet for the next text, and puts a refused text back as soon as the sheet is empty', async () => {
  const site = mockSite()
  mockDialogs()
  const scope = effectScope()
  const { newHabit, saveNewHabit } = scope.run(() => new Habits())!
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

  const next = new Habits()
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
  mockDialogs()
  const { newHabit, saveNewHabit } = new Habits()
  newHabit.entered.title = 'Sing'
  site.next('goal/habitAdd', 'refuse')
  const adding = saveNewHabit()
  await expect.poll(() => newHabit.sendingTexts).toEqual(['Sing'])
  newHabit.entered.title = 'Draw'
  await adding
  endSession()

  signIn()
  const { newHabit: next } = new Habits()
  await expect.poll(() => next.entered.title).toBe('Draw')
  next.entered.title = ''
  await expect.poll(() => next.entered.title).toBe('Sing')
})

it('puts back all texts in the next session, one after another', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  const { newHabit, saveNewHabit } = new Habits()
  site.next('goal/habitAdd', 'lose')
  newHabit.entered.title = 'Sing'
  void saveNewHabit()
  await expect.poll(() => newHabit.sendingTexts).toEqual(['Sing'])
  newHabit.entered.title = 'Draw'
  endSession()

  signIn()
  const next = new Habits()
  expect(next.newHabit.entered.title).toBe('Sing')
  expect(alert.mock.calls.join()).toContain('“Sing” was being sent')
  await next.saveNewHabit()
  expect(next.newHabit.entered.title).toBe('Draw')
})

it('puts back all texts that an older version of the app has stored together', async () => {
  endSession()
  const text = JSON.stringify([{ title: 'Sing' }, { title: 'Draw' }])
  const kept = { place: 'draft new habit', text, isOnItsWay: false, lacksFile: false, time: Date.now() }
  localStorage.setItem('entered', JSON.stringify({ 1: [kept] }))
  signIn()
  const { entered } = new Habits().newHabit
  expect(entered.title).toBe('Sing')
  entered.title = ''
  await expect.poll(() => entered.title).toBe('Draw')
})

it('sends nothing at a slow second tap, when the text box is already empty', async () => {
  const draft = useDraft('note')
  draft.entered.text = 'Well done'
  const send = vi.fn(async () => true)
  await Promise.all([draft.send(send), draft.send(send)])
  expect(send).toHaveBeenCalledOnce()
})
