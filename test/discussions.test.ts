import { expect, it } from 'vitest'
import { openApp } from './app.ts'

it('starts a topic, quotes a post at the second try, stops watching the topic, and deletes it', async () => {
  const { page, site, go } = await openApp({ at: '#/app/group/42' })
  const save = page.getByRole('button', { name: 'Save' })
  const actions = page.getByRole('button', { name: 'Actions' })
  const tap = (name: string) => page.getByRole('button', { name }).tap()

  await go('#/app/group_topics/42', () => page.getByRole('tab', { name: 'Discussions' }).tap())
  await page.getByRole('heading', { name: 'Night owls & late risers' }).waitFor()
  await go('#/app/group_topic_add/42', () => page.getByRole('link', { name: 'Add' }).tap())
  await page.getByLabel('Title').fill('Tea & cake')
  await page.getByLabel('Content').fill('Who brings what?')
  await go('#/app/group_topics/42', () => save.tap())
  expect(site.asked('group/create_topic')).toEqual([
    { iGroupId: '42', sTitle: 'Tea & cake', sBody: 'Who brings what?', iWatch: true },
  ])
  await page.getByRole('heading', { name: 'Discussion 8' }).waitFor()
  await go(/group_topic\/\d+$/, () => page.getByText('Tea & cake').tap())
  const { iTopicId } = site.asked('group/topic_info')[0]!
  const topic = `#/app/group_topic/${iTopicId}`

  await page.getByText('Who brings what?').waitFor()
  await actions.last().tap()
  await go(/group_topic_quotepost/, () => tap('Quote post'))
  await page.getByText('Who brings what?').waitFor()
  await page.getByLabel('Content').fill('I bring the cake.')
  site.next('group/post_reply', 'refuse')
  await save.tap()
  await page.getByText('The site refused this.').waitFor()
  await tap('OK')
  await go(topic, () => save.tap())
  await page.getByText('I bring the cake.').waitFor()
  const reply = { iTopicId, iQuoteId: expect.any(String), sBody: 'I bring the cake.', iWatch: true }
  expect(site.asked('group/post_reply')).toEqual([reply, reply])

  await actions.first().tap()
  await tap('Stop Watching')
  await page.getByText('You will hear no more of it.').waitFor()
  expect(site.asked('group/topic_watch')).toEqual([{ iTopicId: Number(iTopicId), iWatch: 0 }])
  await actions.first().tap()
  await page.getByRole('button', { name: 'Watch Topic' }).waitFor()
  await tap('Delete')
  await go('#/app/group_topics/42', () => tap('OK'))
  await page.getByText('Photos from the lake').waitFor()
  expect(await page.getByText('Tea & cake').count()).toBe(0)
})
