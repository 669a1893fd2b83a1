import { expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing'
import * as navigation from '@/global/navigation/navigation'
import { visits } from '@/global/visit/while-open'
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
  const site = mockSite()
  site.next('goal/addGoalAdopt', { reply: { goal_id: 99 } })
  await new Adoption({ isAlwaysPersonal: isOwn }).adoptPlan(Plan.from({ id: 501, aCategoryId }))
  expect(open).toHaveBeenLastCalledWith(next)
  expect(site.asked('goal/addGoalAdopt')).toEqual(next === own ? [{ iId: 501, sType: 'individual' }] : [])
})

it('does not ask whose goal a plan becomes if the member has come from a team', async () => {
  const adoption = new Adoption({ iTeamId: 5 })
  const both = Plan.from({ id: 501, aCategoryId: { group: [2], individual: [3] } })
  await adoption.adoptPlan(both)
  expect(open).toHaveBeenLastCalledWith(`${team}/2?team=5`)
  const own = Plan.from({ id: 502, aCategoryId: { individual: [3] } })
  expect([both, own].map(adoption.isUnsuitableForTeam)).toEqual([false, true])
})

it('creates only one team for a plan, however often the site refuses a request', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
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
  // The site creates the team, but not its goal.
  site.next('goal/addGoalAdopt', 'refuse')
  await form.save()
  await form.save()

  const named = { iCategoryId: '2', sTeamName: ' Sailors & friends' }
  expect(site.asked('goal/addTeamGoal')).toEqual([named, named])
  const adopted = { iPrivacy: 1, iId: '504', sType: 'group', iTeamId: form.data.iTeamId }
  expect(site.asked('goal/addGoalAdopt')).toEqual([adopted, adopted])
  expect(open).toHaveBeenLastCalledWith(expect.stringMatching(/goal\/\d+\/1$/))
})

it('adopts a plan only once if the member leaves and comes back before the site has answered', async () => {
  const site = mockSite()
  const { toast } = mockDialogs()
  const slow = { change: (reply: unknown) => new Promise(done => setTimeout(done, 300, reply)) }
  const openAnotherScreen = () => {
    visits.value = [visits.value[0]! + 1]
    return new Adoption()
  }
  const readBusy = (adoption: Adoption) => ['501', '502'].map(adoption.isBusy)
  const adopt = () => new Adoption({ isAlwaysPersonal: true }).adoptPlan(Plan.from({ id: 501 }))
  const adoptWithTeam = async () => {
    const form = adoptForTeam.make({ iGoalId: '501', iCategoryId: '2' })
    await expect.poll(() => form.isReady).toBe(true)
    form.data.iTeamId = 1
    return form.save()
  }

  for (const [times, start] of [adopt, adoptWithTeam].entries()) {
    site.next('goal/addGoalAdopt', slow)
    const adopting = start()
    await expect.poll(() => site.asked('goal/addGoalAdopt')).toHaveLength(times + 1)
    const adoption = openAnotherScreen()
    expect(readBusy(adoption)).toEqual([true, false])
    await adopting
    expect(readBusy(adoption)).toEqual([false, false])
    expect(toast.mock.calls).toEqual(Array(times + 1).fill(['Your goal has been created.']))
  }
})

it('creates no second goal if the member leaves while a plan waits for the request of another one', async () => {
  const site = mockSite()
  const { toast } = mockDialogs()
  const [first, second] = [501, 502].map(id => Plan.from({ id }))
  const [visit] = visits.value
  const adoption = new Adoption({ isAlwaysPersonal: true })
  site.next('goal/addGoalAdopt', 'slow')
  const adopting = [adoption.adoptPlan(first!)]
  // The member opens another screen, and comes back.
  visits.value = [visit! + 1, visit!]
  visits.value = [visit!]
  await expect.poll(() => adoption.isBusy(502)).toBe(false)
  adopting.push(adoption.adoptPlan(second!))
  // Now they leave for good.
  visits.value = [visit! + 2]
  expect(new Adoption({ isAlwaysPersonal: true }).isBusy(502)).toBe(true)
  await Promise.all(adopting)
  expect(site.asked('goal/addGoalAdopt')).toHaveLength(2)
  expect(toast.mock.calls).toEqual(Array(2).fill(['Your goal has been created.']))
})
