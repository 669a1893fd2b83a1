import { expect, it, vi } from 'vitest'
import * as overlay from '@/global/dialog/overlay'
import { mockSite } from '../../../../site/testing.ts'
import addTask from './add-task'
import { NewTask } from './new-task'

it.each([
  ['on the page of a goal', undefined, '03/05/2040'],
  ['on the page of a partner’s goal', 'YYYY-MM-DD', '2040-03-05'],
] as const)(
  'sends the due date of a task that was added %s as the site expects it there',
  async (_page, format, sent) => {
    const site = mockSite()
    vi.spyOn(overlay, 'openModal').mockResolvedValueOnce('2040-03-05' as never)
    const vm = new NewTask('7', () => {}, format)
    vm.draft.entered.sTitle = 'Buy shoes'
    await vm.pickDeadline()
    await vm.save()
    // Earlier versions of the app have stored drafts in the format in which they are sent.
    Object.assign(vm.draft.entered, { sTitle: 'Buy socks', sDeadline: sent })
    await vm.save()
    expect(site.asked('goal/taskAdd')).toEqual([
      { sTitle: 'Buy shoes', sDeadline: sent, iGoalId: '7' },
      { sTitle: 'Buy socks', sDeadline: sent, iGoalId: '7' },
    ])
  },
)

it('sends the due date of a task that was added with the form like that of the goal’s page', async () => {
  const site = mockSite()
  const form = addTask.make({ iGoalId: '7' })
  Object.assign(form.data, { sTitle: 'Buy shoes', sDeadline: '03-05-2040' })
  await form.save()
  expect(site.asked('goal/taskAdd')).toEqual([{ iGoalId: '7', sTitle: 'Buy shoes', sDeadline: '03/05/2040' }])
})
