import { expect, it } from 'vitest'
import { listScreens, watchLoading } from './all-screens.ts'
import { type Journey, openApp } from '../app.ts'

/** So many pages go through the screens at once. */
const PAGES = 5

/** Others have changed a thing by then. */
const LONG = 2 * 60_000

/** Where one goes meanwhile. */
const AWAY = '/app/privacy'

/** After a second, it takes the place of whatever is opened next. */
const LEADS_ON = '/app/user/landing'

/** They stand in the texts that the site sends before one leaves a screen, and after that. */
const OLD = '①'
const NEW = '②'

it('shows what the site has now wherever one comes back after two minutes', () =>
  returnToAll(async ({ site, page }, { open, leave, goBack }) => {
    site.always = { change: reply => mark(reply, OLD) }
    await open()
    await leave()
    site.always = { change: reply => mark(reply, NEW) }
    await page.evaluate(passTime, LONG)
    await goBack()
    return (await page.evaluate(findTexts, OLD)).map(text => `still shows "${text}"`)
  }))

it('leads back also to a screen that one has left before it had loaded', () => {
  let visits = 0
  return returnToAll(async ({ site, page }, { open, leave, goBack }) => {
    // An answer that comes once one is away, and one that never does.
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

/** Goes to all screens to which a way back leads. `visit` tells what is wrong with one when the member is back. */
async function returnToAll(visit: (app: Journey, steps: Steps) => Promise<string[]>) {
  const apps = await Promise.all(Array.from({ length: PAGES }, () => openApp({ at: '#/app/goal/welcomes' })))
  const [screens] = await Promise.all(apps.map(({ page }) => listScreens(page)))
  const addresses = screens!.flatMap(({ isReturnedTo, address }) =>
    isReturnedTo && address !== LEADS_ON ? address : [],
  )
  const faults: string[] = []
  let count = 0
  const visitAll = async (app: Journey) => {
    const { page } = app
    const settle = watchLoading(page)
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
          // An alert about what couldn't be loaded takes the key first, at whatever moment it comes.
          for (let presses = 0; presses < 3 && (await getPath()) === AWAY; presses++) {
            await page.evaluate(() => document.dispatchEvent(new Event('backbutton')))
            state = await settle()
          }
        },
      })
      const path = await getPath()
      // Some only lead on.
      if (!isThere) continue
      count++
      if (path !== address) faults.push(`${address} isn't reached, but ${path}`)
      else faults.push(...[...(state ? [state] : []), ...found].map(fault => `${address} ${fault}`))
    }
  }
  await Promise.all(apps.map(visitAll))
  expect(faults.join('\n')).toBe('')
  expect(count).toBeGreaterThan(200)
}

/** Puts a sign between two words of each text. */
function mark(reply: unknown, sign: string): unknown {
  if (typeof reply === 'string' && isNaN(Date.parse(reply)))
    return reply.replace(/^[^<>{}]*?\w (?=[A-Za-z])|>[^<>{}]*?\w (?=[a-z])/, `$&${sign} `)
  if (Array.isArray(reply)) return reply.map(part => mark(part, sign))
  if (reply === null || typeof reply !== 'object') return reply
  return Object.fromEntries(Object.entries(reply).map(([name, part]) => [name, mark(part, sign)]))
}

/** Runs in the page, as all below. */
function passTime(time: number) {
  const { now } = Date
  Date.now = () => now() + time
}

/** Those in sight that hold the sign. */
function findTexts(sign: string): string[] {
  const texts = document.createTreeWalker(document.querySelector('.screen')!, NodeFilter.SHOW_TEXT)
  const found: string[] = []
  while (texts.nextNode()) {
    const { data, parentElement } = texts.currentNode as Text
    const { top, bottom } = parentElement!.getBoundingClientRect()
    if (data.includes(sign) && bottom > 0 && top < innerHeight) found.push(data.trim().slice(0, 80))
  }
  return found
}
