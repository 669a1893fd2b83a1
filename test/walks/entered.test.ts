import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { trackLoading, listScreens, loadPackages } from './all-screens.ts'
import { type Journey, openApp } from '../app.ts'

/** How many browser pages work at the same time. */
const PAGES = 4

/** The contents of all fields of a screen, and whether its buttons are enabled. */
type State = string[]

it('restores everything that was entered on a screen after the member has left it, or the phone has ended the app', async () => {
  const apps = await Promise.all(Array.from({ length: PAGES }, () => openApp({ at: '#/app/goal/welcomes' })))
  const [screens] = await Promise.all(apps.map(({ page }) => listScreens(page)))
  const addresses = screens!.filter(({ endsSession }) => !endsSession).map(({ address }) => address)
  const lost: string[] = []
  const filled: string[] = []
  await Promise.all(
    apps.map(async app => {
      const { interrupt, look } = startInterrupting(app)
      const entered: [string, State][] = []
      const compare = (address: string, before: State, after: State) =>
        String(after) === String(before) || lost.push(`${address}\n  ${before.join(' | ')}\n  ${after.join(' | ')}`)
      for (let address; (address = addresses.shift());) {
        let [before, after] = await interrupt(address)
        // On a busy machine, something may have been rendered too late. A real fault happens again.
        if (String(after) !== String(before)) [before, after] = await interrupt(address)
        if (before.length) entered.push([address, before])
        compare(address, before, after)
      }
      await endApp(app.page)
      lost.push(...(await app.page.evaluate(findShared)))
      for (const [address, before] of entered) {
        let after = await look(address)
        // A chat needs some seconds to connect.
        for (let tries = 0; tries < 8 && String(after) !== String(before); tries++) {
          await app.page.waitForTimeout(1000)
          after = await look(address)
        }
        compare(`${address} after the end`, before, after)
      }
      filled.push(...entered.map(([address]) => address))
    }),
  )
  expect(lost.join('\n')).toBe('')
  expect(filled.length).toBeGreaterThan(80)
})

it('restores unfinished forms after a link was followed, and asks before discarding a new goal', async () => {
  const { page, go } = await openApp({ at: '#/app/goals' })
  const press = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  const answer = (name: string) =>
    page.locator('ion-alert', { hasText: 'will be lost' }).getByRole('button', { name }).tap()
  const openHabit = async () => {
    await page.getByText('Ten minutes of stretching').tap()
    await press('Actions')
    await press('Edit')
  }
  await go('#/app/goal/habits')
  await openHabit()
  const habit = page.locator('ion-modal').getByRole('textbox')
  await habit.fill('Ten minutes of stretching, and twenty on Sundays')

  await go('#/app/goal/add')
  await press('Personal Goal')
  await press('Career')
  await page.getByLabel('Goal', { exact: true }).fill('Teach yoga')
  await go('#/app/friends')
  await go('#/app/goal/add')
  await expect.poll(() => page.getByLabel('Goal', { exact: true }).inputValue()).toBe('Teach yoga')
  await press('Back')
  await page.getByText('What type of goal is this?').waitFor()
  await press('Back')
  await answer('Cancel')
  await press('Back')
  await go('#/app/friends', () => answer('OK'))
  await go('#/app/goal/add')
  await page.getByRole('button', { name: 'Personal Goal' }).waitFor()

  await go('#/app/goal/habits')
  await openHabit()
  await expect.poll(() => habit.inputValue()).toContain('Sundays')
  await endApp(page)
  await go('#/app/goal/habits')
  await openHabit()
  await expect.poll(() => habit.inputValue()).toContain('Sundays')
  await press('Cancel')
  await answer('OK')
  await habit.waitFor({ state: 'detached' })
})

/**
 * Returns functions that work in this page. `interrupt` fills in a screen, opens another one and comes back, and returns the
 * state before and after that. `look` opens a screen and returns its state.
 */
function startInterrupting({ page }: Journey) {
  const settle = trackLoading(page)
  const open = async (address: string) => {
    await page.evaluate(to => window.router.push(to), address)
    await settle()
  }
  const openAndRead = async (address: string): Promise<State> => {
    await open(address)
    return page.evaluate(readState, false)
  }
  return {
    look: openAndRead,
    async interrupt(address: string): Promise<[State, State]> {
      await open(address)
      // The first step of a new business page redirects to the second one if the member has already started that.
      const isRedirected = !decodeURI(page.url()).endsWith(decodeURI(address))
      if (isRedirected || !(await page.evaluate(readState, true)).length) return [[], []]
      await settle()
      const before = await page.evaluate(readState, false)
      await page.evaluate(() => window.router.push('/app/privacy'))
      return [before, await openAndRead(address)]
    },
  }
}

/** Ends the app without a warning, as phones do, and starts it again. */
async function endApp(page: Page) {
  await page.waitForTimeout(1500)
  // From now on the app can't store anything, because a phone gives it no time for that.
  await page.evaluate(() => (Storage.prototype.setItem = Storage.prototype.removeItem = () => {}))
  await page.reload()
  await page.waitForSelector('.screen > .ion-page')
  await loadPackages(page)
}

/** Runs in the page. Finds fields that are stored under the same name, and would therefore get each other's contents. */
function findShared(): string[] {
  const kept = Object.values<{ place: string }[]>(JSON.parse(localStorage.entered)).flat()
  const places = kept.map(({ place }) => place)
  return places.filter((place, i) => places.indexOf(place) < i).map(place => `${place} is used by several fields`)
}

/** Runs in the page. Returns the state of its fields and buttons. With `fills`, it first enters something in each field. */
async function readState(fills: boolean): Promise<State> {
  const screen = document.querySelector('.screen > .ion-page')!
  const texts =
    'textarea, [contenteditable], input:not([type=file], [type=range], [type=checkbox], [type=radio], [type=password])'
  const ticks = 'form :is([type=checkbox], [type=radio], ion-toggle)'
  const fields = [
    ...screen.querySelectorAll<any>(`:is(${texts}, .field select, ${ticks}):not([role=search] *, [readonly])`),
  ]
  for (const field of fills ? fields.filter(field => field.checkVisibility()) : []) {
    field.focus()
    if (field.matches(ticks)) field.click()
    else if (field.matches('select')) field.selectedIndex = field.options.length - 1
    else if (field.isContentEditable) field.append('Ana 7')
    else field.value = ['numeric', 'decimal'].includes(field.inputMode) ? '7' : 'Ana 7'
    if (!field.matches(ticks))
      for (const event of ['input', 'change']) field.dispatchEvent(new Event(event, { bubbles: true }))
    // Gives the app time to react, as a member would.
    await new Promise(done => setTimeout(done))
  }
  const buttons = fields.length ? screen.querySelectorAll<any>('button[type=submit], form button:not([type])') : []
  return [
    ...fields.map(field => (field.isContentEditable ? field.textContent : `${field.value} ${field.checked}`)),
    ...[...buttons].map(button => `${button.textContent.trim()} ${!button.disabled}`),
  ]
}
