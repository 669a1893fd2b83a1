import { expect, it, vi } from 'vitest'
import { useDialogs, useSite } from '../../../../site/testing.ts'
import { SelfExamination } from './self-examination'

it('wants an answer or a skip for each question, and an answer for the last one', async () => {
  const site = useSite()
  const { alert } = useDialogs()
  const questions = [1, 2, 3].map(number => ({ number, title: `Question ${number}`, value: '', sUnknown: 'kept' }))
  site.next('goal/goalSelf', { reply: { count: 3, fields: questions } })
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
  site.next('goal/goalSaveExamination', 'lose')
  await answer('Last')
  expect(alert).toHaveBeenLastCalledWith('Cannot save self-examination')
  expect(goBack).not.toHaveBeenCalled()

  await vm.onSave()
  expect(goBack).toHaveBeenCalledTimes(1)
  const aFields = ['First', '', 'Last'].map((value, i) => ({ ...questions[i], value }))
  expect(site.asked('goal/goalSaveExamination')[1]).toEqual({ iGoalId: '7', aFields })
})
