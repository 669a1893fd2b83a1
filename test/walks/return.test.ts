import { expect, it } from 'vitest'
import { trackLoading, listScreens } from './all-screens.ts'
import { type Journey, openApp } from '../app.ts'

/** How many browser pages work at the same time. */
const PAGES = 5

/** How long the member is away, in milliseconds. Others can have changed something in this time. */
const TIME_AWAY = 2 * 60_000

/** The screen that the member visits in between. */
const AWAY = '/app/privacy'

/** This screen redirects to the home screen after a second, so nobody can come back to it. */
const REDIRECTS = '/app/user/landing'

/** These screens list plans, which aren't loaded again: see `PlanCatalogue`. */
const PLANS = /adopt-plan|adopt-goal-type/

/** Marks in the site's texts: those sent before the member leaves a screen, and those sent after that. */
const OLD = '①'
const NEW = '②'

it('updates every screen when the member comes back after two minutes', () =>
  returnToAll(async ({ site, page }, { open, leave, goBack }) => {
    site.always = { change: reply => mark(reply, OLD) }
    await open()
    await leave()
    site.always = { change: reply => mark(reply, NEW) }
    await page.evaluate(passTime, TIME_AWAY)
    await goBack()
    if (PLANS.test(page.url())) return []
    return (await page.evaluate(findMarkedTexts, OLD)).map(text => `still shows "${text}"`)
  }))

it('loads every screen that the member has left too early when they come back', () => {
  let visits = 0
  return returnToAll(async ({ site, page }, { open, leave, goBack }) => {
    // In turns, the response arrives after the member has left, or never.
    site.always = visits++ % 2 ? { change: answerLate } : 'lose'
    await open(false)
    await leave()
    site.always = undefined
    await goBack()
    const failed = page.locator('.screen').getByRole('button', { name: 'Try again' })
    return (await failed.count()) ? ['has not loaded'] : []
  })
})

const answerLate = (reply: unknown) => new Promise(done => setTimeout(done, 400, reply))

interface Steps {
  open: (waits?: boolean) => Promise<void>
  leave: () => Promise<void>
  goBack: () => Promise<void>
}

/** Tests all screens that the member can go back to. `visit` leaves a screen, comes back, and returns what is wrong. */
async function returnToAll(visit: (app: Journey, steps: Steps) => Promise<string[]>) {
  const apps = await Promise.all(Array.from({ length: PAGES }, () => openApp({ at: '#/app/goal/welcomes' })))
  const [screens] = await Promise.all(apps.map(({ page }) => listScreens(page)))
  const addresses = screens!.flatMap(({ isReturnedTo, address }) =>
    isReturnedTo && address !== REDIRECTS ? address : [],
  )
  const faults: string[] = []
  let count = 0
  const visitAll = async (app: Journey) => {
    const { page } = app
    const settle = trackLoading(page)
    const push = (to: string) => page.evaluate(to => window.router.push(to), to)
    const getPath = () => page.evaluate(() => window.router.currentRoute.value.fullPath)
    for (let address: string | undefined; (address = addresses.shift());) {
      let state: string | undefined
      let isThere = true
      const found = await visit(app, {
        async open(waits = true) {
          await push(address!)
          isThere = (await getPath()) === address
          if (waits) await settle()
        },
        leave: async () => void (await push(AWAY)),
        async goBack() {
          // Several tries, because an alert about a failed request can appear at any moment and receive the back key.
          for (let presses = 0; presses < 3 && (await getPath()) === AWAY; presses++) {
            await page.evaluate(() => document.dispatchEvent(new Event('backbutton')))
            state = await settle()
          }
        },
      })
      const path = await getPath()
      // Some addresses only redirect to another screen.
      if (!isThere) continue
      count++
      if (path !== address) faults.push(`${address} isn't reached: "Back" leads to ${path}`)
      else faults.push(...[...(state ? [state] : []), ...found].map(fault => `${address} ${fault}`))
    }
  }
  await Promise.all(apps.map(visitAll))
  expect(faults.join('\n')).toBe('')
  expect(count).toBeGreaterThan(200)
}

/** Inserts a mark between two words of each text. */
function mark(reply: unknown, sign: string): unknown {
  if (typeof reply === 'string' && isNaN(Date.parse(reply)))
    return reply.replace(/^[^<>{}]*?\w (?=[A-Za-z])|>[^<>{}]*?\w (?=[a-z])/, `$&${sign} `)
  if (Array.isArray(reply)) return reply.map(part => mark(part, sign))
  if (reply === null || typeof reply !== 'object') return reply
  return Object.fromEntries(Object.entries(reply).map(([name, part]) => [name, mark(part, sign)]))
}

/** Runs in the page, like `findMarkedTexts`. Sets the clock forward. */
function passTime(time: number) {
  const { now } = Date
  Date.now = () => now() + time
}

/** Returns the visible texts that contain this mark. */
function findMarkedTexts(sign: string): string[] {
  const texts = document.createTreeWalker(document.querySelector('.screen')!, NodeFilter.SHOW_TEXT)
  const found: string[] = []
  while (texts.nextNode()) {
    const { data, parentElement } = texts.currentNode as Text
    const { top, bottom } = parentElement!.getBoundingClientRect()
    if (data.includes(sign) && bottom > 0 && top < innerHeight) found.push(data.trim().slice(0, 80))
  }
  return found
}
