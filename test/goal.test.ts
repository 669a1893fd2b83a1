import { expect, it } from 'vitest'
import { makeComment, threadsOf } from '../site/content/comments.ts'
import { dayFromNow, now } from '../site/content/days.ts'
import { goalsOf, makeTask } from '../site/content/goals.ts'
import { openApp, swipe } from './app.ts'

it('completes a task with a swipe and congratulates on the last one', async () => {
  const { page, site } = await openApp({ at: '#/app/goal/8' })
  const done = 'goal/doCompleteMilestoneGoal'
  const row = page.locator('.swipe-row', { hasText: 'Talk with Tomás' })
  const check = row.getByRole('checkbox')
  await page.getByText('75%').waitFor()

  site.next(done, 'refuse')
  await swipe(row, 200)
  await page.getByText('The site refused this.').waitFor()
  await page.getByRole('button', { name: 'OK', exact: true }).tap()
  expect(await check.getAttribute('aria-checked')).toBe('false')
  await page.getByText('75%').waitFor()

  await swipe(row, 200)
  await page.getByText('Goal Completed').waitFor()
  expect(site.asked(done)).toMatchObject([{ status: 'complete' }, { status: 'complete' }])
  await page.getByRole('button', { name: 'Maybe Later' }).tap()
  await page.getByText('100%').waitFor()

  // The checkbox does the same as a swipe.
  await check.tap()
  await page.getByText('75%').waitFor()
  expect(site.asked(done)[2]).toMatchObject({ status: '' })
})

it('adds a task, which appears among the others by its date', async () => {
  const { page, site } = await openApp({ at: '#/app/goal/7' })
  await page.getByRole('button', { name: 'Add task' }).tap()
  const title = page.getByPlaceholder('e.g., Purchase new running shoes')
  await page.getByRole('button', { name: 'Give this task a due date' }).tap()
  await page.getByRole('button', { name: 'Cancel', exact: true }).tap()
  await page.locator('.date-sheet').waitFor({ state: 'detached' })
  await title.and(page.locator(':focus')).fill('Buy a <b>stopwatch</b>')
  await title.press('Enter')

  await page.getByText('Please give this task a due date.').waitFor()
  await page.context().setOffline(true)
  await page.getByRole('button', { name: 'OK', exact: true }).tap()
  await page.getByText('This could not be sent. Please try again.').waitFor()
  await page.getByRole('button', { name: 'OK', exact: true }).tap()
  expect(await title.inputValue()).toBe('Buy a <b>stopwatch</b>')
  await page.context().setOffline(false)

  await page.getByRole('button', { name: 'Send' }).dblclick()
  await title.waitFor({ state: 'detached' })
  expect(site.asked('goal/taskAdd')).toHaveLength(1)
  expect(await page.locator('.swipe-row .title').allInnerTexts()).toMatchObject({
    3: 'Buy a <b>stopwatch</b>',
    4: 'First 10 km without a break',
  })
})

it('scrolls to a new task, even if it comes after a hundred others', async () => {
  const { page } = await openApp({
    at: '#/app/goal/7',
    prepare: site => {
      const goal = goalsOf(site).find(({ id }) => id === 7)!
      goal.tasks = Array.from({ length: 100 }, (_, i) => makeTask(1000 + i, 'Run', dayFromNow(-1)))
    },
  })
  await page.getByRole('button', { name: 'Add task' }).tap()
  await page.getByRole('button', { name: 'Give this task a due date' }).tap()
  await page.getByRole('button', { name: 'OK', exact: true }).tap()
  await page.getByPlaceholder('e.g., Purchase new running shoes').fill('Rest')
  await page.getByRole('button', { name: 'Send' }).tap()
  const isInView = (row: HTMLElement) => {
    const { top, bottom } = row.getBoundingClientRect()
    return top > 0 && bottom < innerHeight
  }
  await expect.poll(() => page.getByText('Rest', { exact: true }).evaluate(isInView), { timeout: 5000 }).toBe(true)
})

it('saves a task whose title was pasted with a line break', async () => {
  const { page, go } = await openApp({ at: '#/app/goal/milestone/edit/7/74' })
  await page.getByLabel('Title', { exact: true }).fill('Buy socks\n')
  await go('#/app/goal/7', () => page.getByRole('button', { name: 'Save' }).tap())
  await page.getByText('Buy socks', { exact: true }).waitFor()
})

it('assigns a task and comments on it', async () => {
  const { page, site, go } = await openApp({ at: '#/app/goal/9' })
  const task = page.locator('.card', { hasText: 'Draw the beds' })
  await task.getByText('Draw the beds').tap()
  await go(/milestone\/assign\/9/, () => task.getByRole('button', { name: 'Assign' }).tap())
  const marco = page.getByRole('checkbox', { name: 'Marco Bellini' })
  site.next('goal/memberAssign', 'refuse')
  await marco.tap()
  await page.getByText('The site refused this.').waitFor()
  await page.getByRole('button', { name: 'OK', exact: true }).tap()
  expect(await marco.getAttribute('aria-checked')).toBe('false')
  await marco.tap()
  await go('#/app/goal/9', () => page.getByRole('button', { name: 'Back' }).tap())

  await go(/milestone\/note\/9/, () => task.getByRole('button', { name: 'Comment' }).tap())
  await page.getByPlaceholder('Add a comment...').fill('I bring the paper')
  await page.getByRole('button', { name: 'Post' }).tap()
  const comment = page.locator('article', { hasText: 'I bring the paper' })
  await go('#/app/user/1', () => comment.getByText('Joana Reis').tap())
  await go(/milestone\/note\/9/, () => page.getByRole('button', { name: 'Back' }).tap())
  await comment.waitFor()
  const assigned = site.asked('goal/memberAssign')[1]!
  expect(assigned).toMatchObject({ iUserId: 3, iAssigned: 1 })
  expect(site.asked('comment/add')).toMatchObject([{ iItemId: Number(assigned.iMilestoneId), iNote: 0 }])
})

it('finds a note that was written in “This Week” on the task of its goal', async () => {
  const { page, go } = await openApp({ at: '#/app/goal/my-goal-forcus' })
  const task = page.locator('.card', { hasText: 'Talk with Tomás' })
  const openNotes = async () => {
    await task.getByText('Talk with Tomás').tap()
    await go(/milestone\/note\/8/, () => task.getByRole('button', { name: 'Note' }).tap())
  }
  await openNotes()
  await page.getByPlaceholder('Add a comment...').fill('Ask about the subjunctive')
  await page.getByRole('button', { name: 'Post' }).tap()
  await page.locator('article', { hasText: 'Ask about the subjunctive' }).waitFor()
  await go('#/app/goal/8')
  await openNotes()
  await page.getByText('Ask about the subjunctive').waitFor()
})

it('scrolls to the newest comment on a task, however many there are', async () => {
  const { page } = await openApp({
    at: '#/app/goal/9',
    prepare(site) {
      const thread = threadsOf(site).find({ sItemType: 'goal_milestone', iItemId: 91 })
      for (let n = 1; n <= 35; n++) thread.push(makeComment(site, site.members[1]!, `Day ${n} of 35`, now()))
    },
  })
  await page.evaluate(() => void (location.hash = '#/app/goal/milestone/note/9/91/0'))
  const newest = page.getByText('Day 35 of 35')
  await newest.waitFor()
  await expect.poll(() => newest.evaluate(row => row.getBoundingClientRect().bottom < innerHeight)).toBe(true)
})
