import { expect, it } from 'vitest'
import { openApp } from './app.ts'

it('searches the site, and opens the results inside or outside the app', async () => {
  const { page, site, go } = await openApp({ at: '#/app/goals' })
  const link = (url: string) => ({ type: 'core_link', url, title: url })
  const found = [
    { id: 7, type: 'goal', title: 'Run' },
    { id: 7, type: 'user', title: 'Runa' },
    { id: 7, type: 'lottery', title: 'Running shoes' },
    link('https://example.com/run'),
    link('https://example.com/rest'),
  ]
  site.next('search/fetch', { reply: found })
  await page.getByRole('button', { name: 'More' }).tap()
  await page.getByRole('button', { name: 'Search' }).tap()
  await page.getByRole('searchbox').fill('50% run/walk')
  await go('#/app/search/50%25%20run%2Fwalk', () => page.getByRole('searchbox').press('Enter'))

  const rows = page.getByRole('listitem')
  await expect.poll(() => rows.count()).toBe(found.length)
  expect(Object.entries(site.asked('search/fetch')[0]!).join('&')).toBe(
    'sSearch,50% run/walk&iLimit,20&hasSearch,true&sFilterBy,&isNoInput,false&iPage,1',
  )
  await rows.filter({ hasText: 'shoes' }).tap()
  await page.getByText('This can not be opened in the app.').waitFor()
  await page.context().route('https://example.com/**', route => route.fulfill({ body: 'outside' }))
  const outside = page.waitForEvent('popup')
  await rows.filter({ hasText: '/rest' }).tap()
  expect((await outside).url()).toBe('https://example.com/rest')
  await go('#/app/goal/7', () => rows.first().tap())
  const goBack = () => page.getByRole('button', { name: 'Back' }).tap()
  await go('#/app/search/50%25%20run%2Fwalk', goBack)
  await go('#/app/goals', goBack)
})
