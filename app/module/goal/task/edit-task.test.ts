import { expect, it } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing.ts'
import editTask from './edit-task'

it('refuses an earlier date for a task of an adopted plan, and sends back all fields that were loaded', async () => {
  const site = mockSite()
  const { alert, ask } = mockDialogs()
  const task = {
    sTitle: 'Walk &amp; talk',
    sDeadline: '2027-03-07',
    month: 3,
    day: 7,
    year: 2027,
    iAdopt: 1,
    sUnknown: 'kept',
  }
  site.next('goal/milestoneGet', { reply: task }, 3)
  const form = editTask.make({ iGoalId: '11', iMilestoneId: '5' })
  await expect.poll(() => form.isReady).toBe(true)

  form.data.parts.month = 2
  await form.save()
  expect(alert).toHaveBeenCalledWith('Please set deadline later than Mar 7, 2027')
  expect(site.asked('goal/taskEdit')).toEqual([])

  form.data.parts.month = 3
  site.next('goal/taskEdit', 'refuse')
  await form.save()
  expect(site.asked('goal/taskEdit')).toMatchObject([{ sDeadline: '2027-3-7' }])

  // The member sees the wrong year, and corrects it.
  form.data.parts.year = '2072'
  ask.mockResolvedValueOnce(false)
  await form.save()
  expect(ask).toHaveBeenLastCalledWith([
    'Postpone this task to %s? After that, you can’t choose an earlier date.',
    'Mar 7, 2072',
  ])
  form.data.parts.year = 2027
  form.data.parts.month = '4'
  await form.save()
  expect(site.asked('goal/taskEdit').slice(1)).toEqual([
    {
      ...task,
      sTitle: 'Walk & talk',
      iGoalId: '11',
      iMilestoneId: '5',
      month: '4',
      sDeadline: '2027-4-7',
      iDateAdd: 31,
      sDateAdd: 31_000,
    },
  ])
})
