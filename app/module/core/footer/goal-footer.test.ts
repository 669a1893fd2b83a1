import { nextTick } from 'vue'
import { expect, it } from 'vitest'
import { $menu } from '@/global/navigation/menu'
import { $http2 } from '@/global/request/http2'
import { router } from '@/global/navigation/router'
import { $viewer } from '@/global/session/viewer'
import { mockSite } from '../../../../site/testing.ts'
import { FooterMenu, LinkPanel } from './goal-footer'

it('lists all teams, and loads them again only after the member has changed something', async () => {
  const site = mockSite()
  const panel = new LinkPanel()
  const getNames = () => panel.teams.map(team => team.getTitle())
  panel.toggle()
  await expect.poll(() => getNames().length).toBeGreaterThan(0)
  expect($viewer.get('bTeamGoal')).toBe(true)
  for (let taps = 1; taps <= 2; taps++) panel.toggle()
  expect(site.asked('goal/teamGoalFetch')).toHaveLength(1)

  panel.toggle()
  const made = ['Sea swimmers', 'Early birds', 'Choir', 'Garden', 'Chess', 'Spanish']
  for (const sTeamName of made) await $http2.post('goal/addTeamGoal', { sTeamName, iCategoryId: 1 })
  panel.toggle()
  await expect.poll(getNames).toEqual(expect.arrayContaining(made))
})

it('lists all teams, even if one is added while they load', async () => {
  const site = mockSite()
  const toPage = (ids: number[]) => ({ reply: ids.map(id => ({ id })) })
  const pages = [[1, 2, 3, 4, 5], [5, 6, 7, 8, 9], [10]]
  for (const ids of pages) site.next('goal/teamGoalFetch', toPage(ids))
  const panel = new LinkPanel()
  panel.toggle()
  await expect.poll(() => panel.teams.map(team => team.getId())).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10])
})

it('shows the menu without the panel that was open in it when the menu was closed', async () => {
  const { ownPanel } = new FooterMenu(true)
  $menu.toggle('right')
  await nextTick()
  ownPanel.isOpen = true
  $menu.close()
  await nextTick()
  expect(ownPanel.isOpen).toBe(false)
})

it('closes the panel once the member has chosen a screen in the menu over it, even the open one', async () => {
  router.addRoute({ path: '/app/goals', component: {} })
  await router.push('/app/goals')
  const { ownPanel } = new FooterMenu(false)
  ownPanel.isOpen = true
  await router.push('/app/goals')
  expect(ownPanel.isOpen).toBe(false)
})
