import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { listScreens, watchLoading } from './all-screens.ts'
import { type Journey, openApp } from '../app.ts'

/** So many pages go through the lists at once. */
const PAGES = 8

it('leaves every list where it was while one opens a row, and shows what was done there', async () => {
  const apps = await Promise.all(Array.from({ length: PAGES }, () => openApp({ at: '#/app/goal/welcomes' })))
  const [screens] = await Promise.all(
    apps.map(async ({ page }) => {
      // So low that a few rows have to scroll.
      await page.setViewportSize({ width: 390, height: 480 })
      return listScreens(page)
    }),
  )
  const addresses = screens!.filter(({ isReturnedTo }) => isReturnedTo).map(({ address }) => address)
  const faults: string[] = []
  let opened = 0
  const visitAll = async (app: Journey) => {
    const visit = startVisits(app)
    for (let address; (address = addresses.shift());) {
      // Every second one with answers that take their time.
      const found = await visit(address, addresses.length % 2 > 0).catch(error => [error.message.split('\n')[0]])
      if (found) opened++
      faults.push(...(found ?? []).map(fault => `${address} ${fault}`))
    }
  }
  await Promise.all(apps.map(visitAll))
  expect(faults.join('\n')).toBe('')
  expect(opened).toBeGreaterThan(70)
})

/** What the rows say and where they stand, and which is the first one in sight. */
const look = (page: Page) =>
  page.evaluate(() => {
    const rows = [...document.querySelectorAll<HTMLElement>('.screen .list > li')].map(row => ({
      text: [row.textContent, ...Array.from(row.querySelectorAll('[aria-pressed]'), button => button.ariaPressed)]
        .join(' ')
        .replace(/\d+ (second|minute|hour)s?|an? (few seconds|minute|hour)/g, 'now')
        .replace(/\s+/g, ' '),
      // Who it is from, or how it's called: the rest may change with what was done.
      name: row.textContent!.trim().slice(0, 12),
      top: row.getBoundingClientRect().top,
      isSeen: row.getBoundingClientRect().bottom > 100,
    }))
    return { rows, first: rows.find(({ isSeen }) => isSeen) }
  })

function startVisits({ page, site }: Journey) {
  const settle = watchLoading(page)
  const getPath = () => page.evaluate(() => window.router.currentRoute.value.fullPath)
  const open = async (to: string) => {
    await page.evaluate(to => window.router.push(to), to)
    await settle()
  }

  /** Scrolls down, opens a row, likes what is there, and goes back. Nothing: there is no row to open. */
  return async (address: string, isSlow: boolean): Promise<string[] | undefined> => {
    await open(address)
    // Conversations lie over their list.
    if ((await getPath()) !== address || (await page.locator('ion-modal').count())) return
    await page.evaluate(() => [...document.querySelectorAll('.screen .list > li')].at(-1)?.scrollIntoView())
    await settle()
    const link = await page.evaluateHandle(() =>
      [...document.querySelectorAll('.screen .list > li a[href^="#/app/"]')].findLast(link => {
        const { top, bottom } = link.getBoundingClientRect()
        return top > 100 && bottom < innerHeight - 60
      }),
    )
    const { first } = await look(page)
    const hasRow = await link.evaluate((link?: HTMLElement) => (link?.click(), !!link))
    await settle()
    if (!hasRow || (await getPath()) === address) return

    const like = page
      .locator('.screen')
      .getByRole('button', { name: /^Like$/ })
      .first()
    site.always = isSlow ? 'slow' : undefined
    if (await like.count()) await like.click()
    await page.evaluate(() => document.dispatchEvent(new Event('backbutton')))
    await page.waitForFunction(path => window.router.currentRoute.value.fullPath === path, address)
    await page.evaluate(() => new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done))))
    const after = await look(page)
    await settle()
    const { rows } = await look(page)
    site.always = undefined

    await page.evaluate(() => window.router.push('/app/privacy'))
    await open(address)
    const fresh = await look(page)
    const places = after.rows.flatMap(({ name, top }) => (name === first?.name ? top : []))
    return [
      // The end of a conversation stays in sight.
      ...(!first || places.some(top => Math.abs(top - first.top) < 60)
        ? []
        : [`stood with "${first.name}" at ${first.top}, now at ${places}`]),
      ...fresh.rows.flatMap(({ text }, i) =>
        text === rows[i]?.text ? [] : [`shows "${rows[i]?.text}", not "${text}"`],
      ),
    ]
  }
}
