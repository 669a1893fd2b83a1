import { expect, it } from 'vitest'
import { openApp } from './app.ts'

const silent = Array.from({ length: 10 }, (_, i) => ({ iFeedId: i + 1, sTitle: `Silent ${i}`, aTopContents: [] }))

it('skips feeds without news, and subscribes to a feed', async () => {
  const { page, site, go } = await openApp({
    at: '#/app/pressdeck',
    prepare: site => site.next('pressdeck/browse_feed', { reply: silent }),
  })
  const asked = () => site.asked('pressdeck/browse_feed')
  const search = async (fill: () => Promise<unknown>) => {
    await page.getByRole('button', { name: 'Search' }).first().tap()
    await fill()
    await page.getByRole('button', { name: 'Search' }).last().tap()
  }
  const paper = page.locator('section').filter({ hasText: 'Town paper 8' })
  const articles = paper.getByRole('heading')
  await articles.first().waitFor()
  expect(await page.getByText('Silent').count()).toBe(0)
  expect(asked().slice(0, 2)).toMatchObject([
    { iPage: '1', iCategoryId: '-1', iFeedId: '' },
    { iPage: '2', iCategoryId: '-1' },
  ])

  await go(/pressdeck_content/, () => paper.getByRole('link').nth(1).tap())
  await page.getByRole('heading', { level: 2 }).waitFor()
  expect(site.asked('pressdeck/content_info')).toEqual([{ iContentId: expect.any(String) }])
  await go('#/app/pressdeck', () => page.getByRole('button', { name: 'Back' }).tap())

  // A collapsed feed stays collapsed after another search. The selected feed isn't in the new category, so it's reset.
  await paper.getByRole('button', { name: 'Articles' }).tap()
  await search(async () => {
    await page.getByLabel('Feed').selectOption('Kitchen Garden')
    await page.getByLabel('Category').selectOption('Science')
  })
  await page.getByRole('link', { name: 'Sleep & Light Review' }).waitFor()
  expect(asked().at(-1)).toMatchObject({ iPage: '1', iCategoryId: '2', iFeedId: '0', sStartDate: '' })
  await paper.waitFor()
  expect(await articles.count()).toBe(0)

  await paper.getByRole('button', { name: 'Subscribe' }).tap()
  await page.getByText('You have subscribed.').waitFor()
  await go('#/app/pressdeck/subscription', () => page.getByRole('tab', { name: 'RSS Subscription' }).tap())
  const row = page.getByRole('listitem').filter({ hasText: 'Town paper 8' })
  await row.getByRole('button', { name: 'Unsubscribe' }).tap()
  await row.waitFor({ state: 'detached' })

  await go('#/app/pressdeck', () => page.getByRole('tab', { name: 'All News' }).tap())
  await search(() => page.getByPlaceholder('Search news').fill('nobody writes this'))
  await page.getByText('No news found').waitFor()
  expect(await page.getByText('No more news').count()).toBe(0)
})
