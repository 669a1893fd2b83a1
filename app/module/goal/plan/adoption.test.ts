import { expect, it, vi } from 'vitest'
import { useDialogs, useSite } from '../../../../site/testing'
import * as navigation from '@/global/navigation/navigation'
import adoptForTeam from './adopt-for-team'
import { Adoption } from './adoption'
import { Plan } from './plan'

const open = vi.spyOn(navigation, 'goToPage').mockImplementation(() => {})

const own = '#/app/goal/99/1'
const choice = '#/app/goal/goal-adopt-choose-plan/501'
const team = '#/app/goal/goal-adopt-create-team/501'

it.each<[kinds: unknown, next: string, isOwn?: boolean]>([
  [{ individual: [3] }, own],
  [{ group: [1] }, `${team}/1`],
  [{ group: ['1'], individual: [] }, `${team}/1`],
  [{ group: [2] }, `${team}/2`],
  [{ group: [2, 1] }, `${team}/1`],
  [{ group: [2, 3, 1] }, `${team}/2`],
  [{ group: [2], individual: [3] }, `${choice}/2`],
  [{ group: [], individual: [3] }, own],
  [{ group: [], individual: [] }, own],
  [false, own],
  [{ group: [1] }, own, true],
  [{ group: [1], individual: [3] }, own, true],
])('adopting a plan of the kinds %j opens %s', async (aCategoryId, next, isOwn) => {
  const site = useSite()
  site.next('goal/addGoalAdopt', { reply: { goal_id: 99 } })
  await new Adoption(isOwn).adoptPlan(Plan.from({ id: 501, aCategoryId }))
  expect(open).toHaveBeenLastCalledWith(next)
  expect(site.asked('goal/addGoalAdopt')).toEqual(next === own ? [{ iId: 501, sType: 'individual' }] : [])
})

it('does not ask whose goal a plan becomes if the member has come from a team', async () => {
  const adoption = new Adoption(false, 5)
  const both = Plan.from({ id: 501, aCategoryId: { group: [2], individual: [3] } })
  await adoption.adoptPlan(both)
  expect(open).toHaveBeenLastCalledWith(`${team}/2?team=5`)
  const own = Plan.from({ id: 502, aCategoryId: { individual: [3] } })
  expect([both, own].map(adoption.canOnlyBePersonal)).toEqual([false, true])
})

it('creates only one team for a plan, however often the site refuses a request', async () => {
  const site = useSite()
  const { alert } = useDialogs()
  // Members without a team create their first one here.
  site.next('goal/teamGoalFetch', { reply: [] })
  const form = adoptForTeam.make({ iGoalId: '504', iCategoryId: '2' })
  await expect.poll(() => form.isReady).toBe(true)
  await form.save()
  expect(alert).toHaveBeenLastCalledWith('Please input your team name')

  form.data.sTeamName = ' Sailors & friends'
  site.next('goal/addTeamGoal', 'refuse')
  await form.save()
  expect(site.asked('goal/addGoalAdopt')).toEqual([])
  // The site creates the team, but the reply lacks its id.
  site.next('goal/addTeamGoal', { change: () => true })
  site.next('goal/teamGoalFetch', 'refuse')
  await form.save()
  site.next('goal/addGoalAdopt', 'refuse')
  await form.save()
  form.data.sTeamName = 'Others'
  await form.save()

  const named = { iCategoryId: '2', sTeamName: ' Sailors & friends' }
  expect(site.asked('goal/addTeamGoal')).toEqual([named, named])
  const adopted = { iPrivacy: 1, iId: '504', sType: 'group', iTeamId: form.data.iTeamId }
  expect(site.asked('goal/addGoalAdopt')).toEqual([adopted, adopted])
  expect(open).toHaveBeenLastCalledWith(expect.stringMatching(/goal\/\d+\/1$/))
})
