import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { trackLoading, listScreens } from './all-screens.ts'
import { type Journey, openApp } from '../app.ts'

/** How many browser pages work at the same time. */
const PAGES = 8

it('keeps the position of every list while the member opens a row, and shows what they changed there', async () => {
  const apps = await Promise.all(Array.from({ length: PAGES }, () => openApp({ at: '#/app/goal/welcomes' })))
  const [screens] = await Promise.all(
    apps.map(async ({ page }) => {
      // A low screen, on which even short lists have to scroll.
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
      // On every second screen, the site answers slowly.
      const found = await visit(address, addresses.length % 2 > 0).catch(error => [error.message.split('\n')[0]])
      if (found) opened++
      faults.push(...(found ?? []).map(fault => `${address} ${fault}`))
    }
  }
  await Promise.all(apps.map(visitAll))
  expect(faults.join('\n')).toBe('')
  expect(opened).toBeGreaterThan(70)
})

/** Returns the texts and positions of all rows, and the first visible one. */
const readRows = (page: Page) =>
  page.evaluate(() => {
    const rows = [...document.querySelectorAll<HTMLElement>('.screen .list > li')].map(row => ({
      text: [row.textContent, ...Array.from(row.querySelectorAll('[aria-pressed]'), button => button.ariaPressed)]
        .join(' ')
        .replace(/\d+ (second|minute|hour)s?|an? (few seconds|minute|hour)/g, 'now')
        .replace(/\s+/g, ' '),
      // The author's name or the title. The rest of a row can change after an action.
      name: row.textContent!.trim().slice(0, 12),
      top: row.getBoundingClientRect().top,
      isSeen: row.getBoundingClientRect().bottom > 100,
    }))
    return { rows, first: rows.find(({ isSeen }) => isSeen) }
  })

function startVisits({ page, site }: Journey) {
  const settle = trackLoading(page)
  const getPath = () => page.evaluate(() => window.router.currentRoute.value.fullPath)
  const open = async (to: string) => {
    await page.evaluate(to => window.router.push(to), to)
    await settle()
  }

  /** Scrolls down, opens a row, likes the item, and goes back. Returns the faults, or undefined if no row can be opened. */
  return async (address: string, isSlow: boolean): Promise<string[] | undefined> => {
    await open(address)
    // Lists that open a conversation in a window over them can't be tested in this way.
    if ((await getPath()) !== address || (await page.locator('ion-modal').count())) return
    await page.evaluate(() => [...document.querySelectorAll('.screen .list > li')].at(-1)?.scrollIntoView())
    await settle()
    const link = await page.evaluateHandle(() =>
      [...document.querySelectorAll('.screen .list > li a[href^="#/app/"]')].findLast(link => {
        const { top, bottom } = link.getBoundingClientRect()
        return top > 100 && bottom < innerHeight - 60
      }),
    )
    const { first } = await readRows(page)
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
    const after = await readRows(page)
    await settle()
    const { rows } = await readRows(page)
    site.always = undefined

    await page.evaluate(() => window.router.push('/app/privacy'))
    await open(address)
    const fresh = await readRows(page)
    const places = after.rows.flatMap(({ name, top }) => (name === first?.name ? top : []))
    return [
      // A small difference is allowed, because a conversation keeps its end visible.
      ...(!first || places.some(top => Math.abs(top - first.top) < 60)
        ? []
        : [`stood with "${first.name}" at ${first.top}, now at ${places}`]),
      ...fresh.rows.flatMap(({ text }, i) =>
        text === rows[i]?.text ? [] : [`shows "${rows[i]?.text}", not "${text}"`],
      ),
    ]
  }
}
