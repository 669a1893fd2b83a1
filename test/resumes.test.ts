import { expect, it } from 'vitest'
import { openApp } from './app.ts'

it('finds a resume, endorses a skill, and lists the other endorsers', async () => {
  const { page, site, go } = await openApp({ at: '#/app/vtresume' })
  const tap = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).last().tap()
  await page.getByRole('button', { name: 'Search' }).tap()
  await page.getByPlaceholder('Search resumes').fill('ana')
  await page.getByLabel('Industry').selectOption('Food & Drink')
  await tap('Search')
  const query = { iLimit: '10', iPage: '1', sView: 'all', sSearch: '', iIndustryId: '' }
  await expect
    .poll(() => site.asked('vtresume/fetch').filter(({ iPage }) => iPage === '1'))
    .toEqual([query, { ...query, sSearch: 'ana', iIndustryId: '1' }])

  await go('#/app/vtresume_resume/1402', () => page.getByText('Head cook at The Slow Spoon').tap())
  expect(await page.getByRole('heading', { name: 'Keeping calm at eight' }).count()).toBe(0)
  site.next('vtresume/endorse', 'refuse')
  await tap('Endorse: Bread')
  await page.getByText('The site refused this.').waitFor()
  await tap('OK')
  await tap('Endorse: Bread')
  // The site may omit fields that are false, such as the one that says whether the member has endorsed the skill.
  site.next('vtresume/unendorse', { change: () => ({ aItem: { sTitle: 'Bread' } }) })
  await tap('Withdraw endorsement: Bread')
  await page.getByRole('button', { name: 'Endorse: Bread' }).waitFor()

  await go('#/app/vtresume_resume/1402/skills', () => page.getByRole('link', { name: 'View All Skills' }).tap())
  await page.getByRole('heading', { name: 'Keeping calm at eight' }).waitFor()
  await tap('Endorsers: 99+')
  await page.getByRole('heading', { name: 'Menus & seasons - 101' }).waitFor()
  await go('#/app/user/6', () => page.locator('ion-modal').getByText('Ingrid Solberg').tap())
})

it("lists who has viewed the member's resume, and removes another one from the saved resumes", async () => {
  const { page, site, go } = await openApp({ at: '#/app/vtresume/who-viewed-me' })
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  await page.getByText('17 people have looked').waitFor()
  await page.getByText('And 12 more people').waitFor()
  expect(await page.getByRole('listitem').count()).toBe(6)

  await go('#/app/vtresume/save', () => page.getByRole('tab', { name: 'Saved Resumes' }).tap())
  const row = page.getByRole('listitem').filter({ hasText: 'Marco Bellini' })
  await row.getByRole('button', { name: 'Actions' }).tap()
  await tap('Unsave Resume')
  await row.waitFor({ state: 'detached' })
  expect(site.asked('vtresume/un_save')).toEqual([{ iResumeId: 1403 }])
})
