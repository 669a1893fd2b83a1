import { expect, it } from 'vitest'
import { followedOf } from '../site/content/topics.ts'
import { openApp } from './app.ts'

it('asks the member for topics before it suggests articles, and lists articles by tab, category and search term', async () => {
  const { page, site, go } = await openApp({
    at: '#/app/goal/insights',
    prepare: site => followedOf(site).clear(),
  })
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  const tab = (name: string) => page.getByRole('tab', { name }).tap()
  const articles = page.getByRole('article')
  const asked = () => {
    const { sType, iCateId, sSearch } = site.asked('goal/insightSearch').findLast(({ iPage }) => iPage === '1') ?? {}
    return [sType, iCateId, sSearch]
  }
  for (const topic of ['Focus', 'Money', 'Outdoors', 'Money']) await tap(topic)
  expect(await page.getByRole('button', { name: 'DONE' }).isDisabled()).toBe(true)
  const search = page.getByRole('searchbox')
  await search.fill('patience')
  await page.keyboard.press('Enter')
  await page.getByText('Patience is not waiting').waitFor()
  await search.fill('')
  await tab('Popular')
  await page.getByRole('listitem').nth(9).scrollIntoViewIfNeeded()
  await search.waitFor({ state: 'hidden' })
  await page.getByRole('combobox', { name: 'Categories' }).first().selectOption('Mindfulness')
  // It's visible only at the top. So the member sees the first article of the category.
  await search.waitFor()
  await tab('For You')
  await tap('Family')
  site.next('goal/saveChannel', 'refuse')
  await tap('DONE')
  await tap('OK')
  expect(site.asked('goal/insightSearch').map(({ sType }) => sType)).not.toContain('1')
  await tap('DONE')
  await expect.poll(() => articles.count()).toBe(2)
  expect(site.asked('goal/saveChannel')[1]).toEqual({ channel: [3, 108, 105], iUserId: 1 })

  await search.fill('patience')
  await page.keyboard.press('Enter')
  await page.getByText('No post found').waitFor()
  await tab('Popular')
  await page.getByText('Patience is not waiting').waitFor()
  expect(asked()).toEqual(['3', '0', 'patience'])
  const categories = page.getByRole('combobox', { name: 'Categories' })
  await categories.selectOption('Mindfulness')
  await expect.poll(asked).toEqual(['4', '103', 'patience'])
  await categories.selectOption('Categories')
  await expect.poll(asked).toEqual(['4', '0', 'patience'])
  await go('#/app/goal/clipboards', () => categories.selectOption('Quotes'))
})

it('reads an article, and likes, comments, saves and edits it', async () => {
  const withoutAuthor = (article: unknown) => ({ ...(article as object), owner_id: 0, owner_title: '' })
  const { page, site, path, go } = await openApp({
    // This address is for quotes, so the app redirects to that of the article.
    at: '#/app/goal/clipboard/34',
    prepare: site => site.next('goal/insightItem', { change: withoutAuthor }),
  })
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  await page.getByRole('heading', { name: 'Learning to sail at forty-three' }).waitFor()
  expect(path()).toBe('#/app/goal/insight/34')
  expect(await page.locator('[href$="/user/"]').count()).toBe(0)

  const like = page.getByRole('button', { name: 'Like' })
  site.next('like/like', 'refuse')
  await like.tap()
  await tap('OK')
  expect(await like.getAttribute('aria-pressed')).toBe('false')
  await like.tap()
  await expect.poll(() => like.getAttribute('aria-pressed')).toBe('true')
  await expect.poll(() => site.asked('like/like')[1]).toEqual({ iItemId: 34, sItemType: 'channel_post' })

  await tap('Actions')
  await tap('Comment')
  await page.getByRole('textbox', { name: 'Add a comment' }).and(page.locator(':focus')).fill('The red one!')
  await tap('Post')
  await page.getByRole('article').filter({ hasText: 'The red one!' }).waitFor()
  const comment = page.getByRole('textbox', { name: 'Add a comment' })
  await comment.fill('And the blue one?')
  await go('#/app/articles')
  await go('#/app/goal/insight/34')
  expect(await comment.inputValue()).toBe('And the blue one?')
  await tap('Actions')
  await page.locator('ion-action-sheet').getByRole('button', { name: 'Save Article' }).tap()
  await tap('OK')
  await page.getByRole('button', { name: 'Remove' }).waitFor()
  expect(site.asked('goal/postSave')).toEqual([{ iInsightId: 34 }])

  await go('#/app/goal/insight/39')
  await go(/user\/\d+$/, () => page.getByRole('link', { name: 'Ingrid Solberg' }).first().tap())
  await go('#/app/user/profile/article/1')
  await go('#/app/goal/insight/edit/34', () => page.getByRole('link', { name: 'Edit', exact: true }).first().tap())
  await page.getByLabel('Caption').fill('Wet & happy')
  site.next('goal/postUpdate', 'refuse')
  await tap('Save')
  await tap('OK')
  await go('#/app/user/profile/article/1', () => tap('Save'))
  expect(site.asked('goal/postUpdate')[1]).toMatchObject({
    iInsightId: '34',
    sTitle: 'Learning to sail at forty-three',
    sCaption: 'Wet & happy',
    iCategoryId: 107,
  })

  // Neither an article nor a quote has this id, so the app tries both addresses only once.
  await page.evaluate(() => void (location.hash = '#/app/goal/insight/1234'))
  await tap('OK')
  expect(path()).toBe('#/app/user/profile/article/1')
  expect(site.asked('goal/clipboardItem')).toHaveLength(2)
})

it('answers the question of a chapter, and changes the answer', async () => {
  const { page, site, go } = await openApp({ at: '#/app/transformation' })
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  await go('#/app/transformation/951', () => page.getByText('What you want').tap())
  const question = page.getByRole('link', { name: 'What would you work on' })
  const text = page.getByRole('textbox')
  await go('#/app/transformation/edit/951/', () => question.tap())
  await text.fill('A boat\nfor two')
  site.next('goal/transformationEdit', 'refuse')
  await tap('Save')
  await tap('OK')
  site.next('goal/transformationDetail', 'slow')
  await go('#/app/transformation/951', () => tap('Save'))

  await go(/edit\/951\/\d+/, () => question.tap())
  await expect.poll(() => text.inputValue()).toBe('A boat\nfor two')
  await text.fill('A boat for three')
  await go('#/app/transformation/951', () => tap('Save'))
  await question.getByText('for three').waitFor()
  const [refused, first, second] = site.asked('goal/transformationEdit')
  expect(first).toEqual(refused)
  expect(first).toEqual({
    iJournalId: '',
    sTitle: 'What would you work on if nobody ever found out about it?',
    sDescription: 'A boat\nfor two',
    iSequestionId: 951,
  })
  expect(second!.iJournalId).toBeGreaterThan(0)
})

it('offers no second answer to a question while the first one is being sent', async () => {
  const { page, site, go } = await openApp({ at: '#/app/transformation/951' })
  const question = page.getByRole('link', { name: 'What would you work on' })
  let respond = () => {}
  const { handle } = site
  site.handle = async request => {
    if (request.api === 'goal/transformationEdit') await new Promise<void>(done => (respond = done))
    return handle.call(site, request)
  }
  await go('#/app/transformation/edit/951/', () => question.tap())
  await page.getByRole('textbox').fill('A boat')
  await page.getByRole('button', { name: 'Save' }).tap()
  await go('#/app/transformation/951', () => page.getByRole('button', { name: 'Cancel' }).tap())
  await page.getByText('Sending...').waitFor()
  expect(await question.count()).toBe(0)
  respond()
  await go(/edit\/951\/\d+/, () => question.tap())
})
