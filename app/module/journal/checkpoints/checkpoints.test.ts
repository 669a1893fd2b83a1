import { effectScope } from 'vue'
import { beforeEach, expect, it } from 'vitest'
import { mockSite, restart } from '../../../../site/testing'

const loadApp = () =>
  restart(async () => ({
    ...(await import('@/global/visit/end-session')),
    ...(await import('@/global/visit/while-open')),
    ...(await import('./checkpoints')),
  }))
let app: Awaited<ReturnType<typeof loadApp>>
beforeEach(async () => {
  localStorage.clear()
  app = await loadApp()
})

async function visit() {
  const scope = effectScope()
  const vm = scope.run(() => new app.Checkpoints())!
  await expect.poll(() => vm.groups.length && vm.loader.isReady).toBeTruthy()
  const question = vm.groups[2]!
  return {
    vm,
    question,
    leave: () => scope.stop(),
    getTexts: () => vm.getEntries(question).map(entry => entry.getText()),
  }
}

it('shows an answer on the next visit if it was still being sent when the screen closed', async () => {
  const site = mockSite()
  app.mockDialogs()
  const { vm, question, leave } = await visit()
  vm.useDraft(question).entered.text = 'Ana'
  site.next('goal/saveCheckpoint', 'slow')
  vm.saveAllOnLeaving()
  leave()
  const next = await visit()
  await expect.poll(next.getTexts).toEqual(['Ana'])
  expect((await visit()).getTexts()).toEqual(['Ana'])
})

it('offers "Try again" if loading fails after the member was on another screen in the meantime', async () => {
  const site = mockSite()
  let lose = () => {}
  site.next('goal/getPersonalCheckpointQuestion', 'slow')
  site.next('goal/getPersonalcheckpoints', { change: () => new Promise<void>(done => (lose = done)) })
  const vm = effectScope().run(() => new app.Checkpoints())!
  app.visits.value = [1, 0]
  await expect.poll(() => site.asked('goal/getPersonalcheckpoints')).toHaveLength(1)
  app.visits.value = [0]
  lose()
  await expect.poll(() => vm.loader.hasLoadFailed).toBe(true)
})

it('does not resend an answer by itself that may have arrived', async () => {
  const site = mockSite()
  app.mockDialogs()
  const { vm, question } = await visit()
  vm.useDraft(question).entered.text = 'Ana'
  site.next('goal/saveCheckpoint', { change: () => undefined })
  vm.saveAllOnLeaving()
  await expect.poll(() => vm.sending.size).toBe(0)
  vm.saveAllOnLeaving()
  expect(site.asked('goal/saveCheckpoint')).toHaveLength(1)
  await vm.saveToJournal()
  expect(site.asked('goal/saveCheckpoint')).toHaveLength(2)

  // Now that it has arrived, the same answer is a new one, for example in the next week.
  vm.useDraft(question).entered.text = 'Ana'
  vm.saveAllOnLeaving()
  await expect.poll(() => site.asked('goal/saveCheckpoint')).toHaveLength(3)
})

it('does not resend an answer by itself that was being sent when the session ended', async () => {
  const site = mockSite()
  app.mockDialogs()
  const first = await visit()
  first.vm.useDraft(first.question).entered.text = 'Ana'
  site.next('goal/saveCheckpoint', 'lose')
  first.vm.saveAllOnLeaving()
  app.endSession('')

  mockSite()
  app = await loadApp()
  const { vm, question } = await visit()
  expect(vm.useDraft(question).entered.text).toBe('Ana')
  vm.saveAllOnLeaving()
  expect(vm.sending.size).toBe(0)
  vm.useDraft(question).entered.text += ' and Marco'
  vm.saveAllOnLeaving()
  expect(vm.sending.size).toBe(1)
})

it('saves an answer on leaving that was only typed before the session ended, and never sent', async () => {
  mockSite()
  const first = await visit()
  first.vm.useDraft(first.question).entered.text = 'Ana'
  app.endSession('')

  mockSite()
  app = await loadApp()
  const { vm, question } = await visit()
  expect(vm.useDraft(question).entered.text).toBe('Ana')
  vm.saveAllOnLeaving()
  expect(vm.sending.size).toBe(1)
})

it('also saves an answer to the journal that was still being sent when the screen closed', async () => {
  const site = mockSite()
  app.mockDialogs()
  const { vm, question, leave } = await visit()
  vm.useDraft(question).entered.text = 'Ana'
  site.next('goal/saveCheckpoint', 'slow')
  const saving = vm.saveToJournal()
  site.next('goal/saveToJournal', 'slow')
  leave()
  const next = await visit()
  await saving
  expect(site.asked('goal/saveToJournal')).toHaveLength(1)
  await expect.poll(next.getTexts).toEqual([])
})

it('removes an answer that was sent while an earlier one was being saved to the journal, which has both', async () => {
  const site = mockSite()
  app.mockDialogs()
  const { vm, question, getTexts } = await visit()
  const answerLate = (api: string, delay: number) =>
    site.next(api, { change: reply => new Promise(done => setTimeout(done, delay, reply)) })
  answerLate('goal/saveCheckpoint', 50)
  answerLate('goal/saveCheckpoint', 100)
  answerLate('goal/saveToJournal', 200)
  vm.useDraft(question).entered.text = 'Ana'
  const saving = vm.saveToJournal()
  vm.useDraft(question).entered.text = 'Marco'
  vm.saveAllOnLeaving()
  await saving
  expect(getTexts()).toEqual([])
})

it('saves an answer to the journal that was still being sent when the member came back', async () => {
  const site = mockSite()
  app.mockDialogs()
  const { vm, question, leave } = await visit()
  vm.useDraft(question).entered.text = 'Ana'
  site.next('goal/saveCheckpoint', 'slow')
  vm.saveAllOnLeaving()
  leave()
  const next = await visit()
  await next.vm.saveToJournal()
  expect(site.asked('goal/saveToJournal')).toHaveLength(1)
})
