import { expect, it } from 'vitest'
import { $http2 } from '@/global/request/http2'
import { useSite } from '../../../../site/testing.ts'
import { FooterMenu } from './goal-footer'

it('lists all teams, also those made since the panel was last open, and asks for nothing otherwise', async () => {
  const site = useSite()
  const footer = new FooterMenu(true)
  const getNames = () => footer.teams.map(team => team.getTitle())
  footer.toggle()
  await expect.poll(() => getNames().length).toBeGreaterThan(0)
  for (let taps = 1; taps <= 2; taps++) footer.toggle()
  expect(site.asked('goal/teamGoalFetch')).toHaveLength(1)

  footer.toggle()
  const made = ['Sea swimmers', 'Early birds', 'Choir', 'Garden', 'Chess', 'Spanish']
  for (const sTeamName of made) await $http2.post('goal/addTeamGoal', { sTeamName, iCategoryId: 1 })
  footer.toggle()
  await expect.poll(getNames).toEqual(expect.arrayContaining(made))
})
