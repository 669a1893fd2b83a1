import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing.ts'
import { SelfExamination } from './self-examination'

it('requires an answer to each question unless it is skipped, and always to the last one', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  const questions = [1, 2, 3].map(number => ({ number, title: `Question ${number}`, value: '', sUnknown: 'kept' }))
  site.next('goal/goalSelf', { reply: { count: 3, fields: questions } }, 3)
  const vm = new SelfExamination('7')
  const goBack = vi.spyOn(vm, 'goBack').mockReturnValue()
  await expect.poll(() => vm.loader.isReady).toBe(true)
  const answer = async (text: string) => {
    vm.question!.value = text
    await vm.onSave()
  }

  await answer('  ')
  expect([vm.current, vm.step, alert.mock.lastCall]).toEqual([1, 'Next', ['Please input your Answer']])
  await answer('First')
  vm.question!.value = 'Half an answer'
  vm.skipThisStep()
  expect([vm.current, vm.step, vm.isLast]).toEqual([3, 'Save', true])
  // The member had meant "Next".
  vm.stepBack()
  expect([vm.current, vm.question!.value]).toEqual([2, 'Half an answer'])
  vm.skipThisStep()
  site.next('goal/goalSaveExamination', { status: 413 })
  await answer('Last')
  expect(alert).toHaveBeenLastCalledWith('Cannot save self-examination')
  expect(goBack).not.toHaveBeenCalled()

  await vm.onSave()
  expect(goBack).toHaveBeenCalledTimes(1)
  const aFields = ['First', '', 'Last'].map((value, i) => ({ ...questions[i], value }))
  expect(site.asked('goal/goalSaveExamination')[1]).toEqual({ iGoalId: '7', aFields })
})

it.each([
  [1, 'Save'],
  [2, 'Next'],
])('with %s questions, the first button says "%s", and does that', async (count, label) => {
  const site = mockSite()
  const fields = Array.from({ length: count }, (_, i) => ({ number: i + 1, title: 'Why?', value: 'Because' }))
  site.next('goal/goalSelf', { reply: { count, fields } })
  const vm = new SelfExamination('7')
  vi.spyOn(vm, 'goBack').mockReturnValue()
  await expect.poll(() => vm.loader.isReady).toBe(true)
  expect(vm.step).toBe(label)
  await vm.onSave()
  expect(site.asked('goal/goalSaveExamination')).toHaveLength(label === 'Save' ? 1 : 0)
})

it('keeps the answer of an earlier examination if its question is skipped, unless the member has removed it', async () => {
  const site = mockSite()
  const fields = [1, 2, 3].map(number => ({ number, title: 'Why?', value: 'Because' }))
  site.next('goal/goalSelf', { reply: { fields } }, 3)
  mockDialogs()
  const vm = new SelfExamination('7')
  vi.spyOn(vm, 'goBack').mockReturnValue()
  await expect.poll(() => vm.loader.isReady).toBe(true)
  vm.question!.value = 'Since then'
  await vm.onSave()
  vm.question!.value = ''
  vm.skipThisStep()
  site.next('goal/goalSaveExamination', 'lose')
  await vm.onSave()
  // The site may have the new answer, or still the earlier one.
  vm.stepBack()
  vm.stepBack()
  vm.skipThisStep()
  vm.skipThisStep()
  await vm.onSave()
  const body = site.asked('goal/goalSaveExamination')[1]
  expect(body?.aFields.map(({ value }: { value: string }) => value)).toEqual(['Since then', '', 'Because'])
})

it('continues at the question at which the member has left the screen', async () => {
  const site = mockSite()
  location.hash = '#/app/goal/self/7'
  const open = async () => {
    const fields = [1, 2, 3].map(number => ({ number, title: 'Why?', value: '' }))
    site.next('goal/goalSelf', { reply: { fields } })
    const scope = effectScope()
    const vm = scope.run(() => new SelfExamination('7'))!
    await expect.poll(() => vm.loader.isReady).toBe(true)
    return { vm, leave: () => scope.stop() }
  }
  const { vm, leave } = await open()
  for (const text of ['First', 'Second']) {
    vm.question!.value = text
    await vm.onSave()
  }
  vm.question!.value = 'Half an answer'
  leave()
  const next = await open()
  await expect.poll(() => next.vm.question?.value).toBe('Half an answer')
  expect([next.vm.current, next.vm.step]).toEqual([3, 'Save'])
})
