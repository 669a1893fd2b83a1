import { expect, it } from 'vitest'
import { trackLoading, listScreens } from './all-screens.ts'
import { type Journey, openApp } from '../app.ts'

/** How many browser pages work at the same time. */
const PAGES = 5

/** How often a screen may send the same request. Several parts of a screen can need the same data. */
const MOST = 6

it('repeats a request only a few times if its response is always lost', async () => {
  const apps = await Promise.all(Array.from({ length: PAGES }, () => openApp({ at: '#/app/goal/welcomes' })))
  const [screens] = await Promise.all(apps.map(({ page }) => listScreens(page)))
  const addresses = screens!.filter(({ endsSession }) => !endsSession).map(({ address }) => address)
  const tried = new Set<string>()
  const faults: string[] = []
  const visitAll = async ({ page, site }: Journey) => {
    const settle = trackLoading(page)
    let lost = ''
    const handle = site.handle.bind(site)
    site.handle = async request => {
      const reply = await handle(request)
      return request.api === lost ? undefined : reply
    }
    const open = async (address: string) => {
      await page.evaluate(() => window.router.push('/app/privacy'))
      const before = site.calls.length
      await page.evaluate(to => window.router.push(to), address)
      await settle()
      return site.calls.slice(before).map(({ api }) => api)
    }
    for (let address: string | undefined; (address = addresses.shift());) {
      for (const api of new Set(await open(address))) {
        if (tried.has(api)) continue
        tried.add(api)
        lost = api
        const times = (await open(address)).filter(asked => asked === api).length
        if (times > MOST) faults.push(`${address} requests ${api} ${times} times`)
        lost = ''
      }
    }
  }
  await Promise.all(apps.map(visitAll))
  expect(faults.join('\n')).toBe('')
  expect(tried.size).toBeGreaterThan(150)
})
