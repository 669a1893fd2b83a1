import { effectScope } from 'vue'
import { expect, it } from 'vitest'
import { useDialogs, useSite } from '../../../../site/testing.ts'
import { startSession } from '@/global/session/session'
import { GoalMilestoneNoteCtrl } from './goal-milestone-note'

it('gives a comment that the site refused after the task was left back to that task alone', async () => {
  const site = useSite()
  useDialogs()
  startSession({ token: 'sample-token' })
  const scope = effectScope()
  const left = scope.run(() => new GoalMilestoneNoteCtrl('7', '74', '0'))!
  site.next('comment/add', 'refuse')
  const posting = left.thread.onPostComment('Well done')
  scope.stop()
  await posting
  expect(new GoalMilestoneNoteCtrl('7', '75', '0').item.draft).toBeUndefined()
  expect(new GoalMilestoneNoteCtrl('7', '74', '0').item.draft).toBe('Well done')
})
