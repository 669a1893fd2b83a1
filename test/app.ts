import { accessSync, constants } from 'node:fs'
import { basename, delimiter, join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { type Browser, chromium, type Locator, type Page, type Response } from 'playwright-core'
import { preview } from 'vite'
import { onTestFinished } from 'vitest'
import { sitePlugin } from '../site/server.ts'
import { Site } from '../site/site.ts'

const names = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
]

/** Starts the browser that CHROME_PATH names, else the first one on the path, else Chrome where a Mac or Windows keeps it. */
export async function launchBrowser(): Promise<Browser> {
  const places = (process.env.PATH ?? '').split(delimiter).flatMap(folder => names.map(name => join(folder, name)))
  const executablePath = process.env.CHROME_PATH || places.find(isProgram)
  if (executablePath) return chromium.launch({ executablePath })
  return chromium.launch({ channel: 'chrome' }).catch(cause => {
    throw new Error(
      'The journeys need Chromium or Chrome. Install one ("apt-get install chromium" on Debian and Ubuntu) ' +
        'or name its program in CHROME_PATH.',
      { cause },
    )
  })
}

function isProgram(path: string) {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}

let browser: Promise<Browser> | undefined

/** A browser for all test files of this worker, which closes it. */
const getBrowser = () => (browser ??= launchBrowser())

const SCREEN = '.screen > .ion-page'

export interface Journey {
  page: Page
  site: Site
  path: () => string
  /**
   * Leads to a screen, by its address or by what a person does, and waits until it has taken the place of the last one:
   * that one stands there, with fields of the same names, while the next is loading.
   */
  go: (address: string | RegExp, step?: () => Promise<unknown>) => Promise<void>
}

interface Start {
  /** The address that the app is started at, "#/app/…". */
  at?: string
  /** False: nothing is stored. Else the sample member is signed in. */
  signedIn?: boolean
  /** Who that is: the number of one of the site's members. */
  member?: number
  /** The language that the member has chosen. */
  lang?: string
  /** That of another journey, for two who meet. */
  site?: Site
  /** Changes the site before the app starts. */
  prepare?: (site: Site) => void
}

/** Starts the built app on a phone's screen against a site of its own. */
export async function openApp({
  at = '',
  signedIn = true,
  member = 0,
  lang,
  site = new Site(),
  prepare,
}: Start = {}): Promise<Journey> {
  prepare?.(site)
  const server = await preview({
    configFile: false,
    logLevel: 'error',
    plugins: [sitePlugin(site)],
    build: { outDir: process.env.APP_DIST || 'dist' },
    preview: { port: 0, host: '127.0.0.1' },
  })
  const context = await (
    await getBrowser()
  ).newContext({
    viewport: { width: 390, height: 844 },
    isMobile: true,
    hasTouch: true,
    deviceScaleFactor: 2,
    // Compressing the scripts for each journey anew takes longer than all else that the server does.
    extraHTTPHeaders: { 'accept-encoding': 'identity' },
  })
  onTestFinished(async ({ task }) => {
    // What a step has waited for in vain may be there by another name.
    const isMissing = task.result?.errors?.some(({ name, cause }) => name === 'TimeoutError' || cause)
    if (isMissing) console.log(page.url(), await page.locator('body').ariaSnapshot().catch(String))
    await context.close()
    await server.close()
  })

  const { port } = server.httpServer.address() as { port: number }
  const url = `http://127.0.0.1:${port}/`
  if (lang) await context.addInitScript(lang => window === window.top && localStorage.setItem('lang', lang), lang)
  if (signedIn) {
    const { sPassword, ...viewer } = site.members[member]!
    await context.addInitScript(
      ([token, record]) => {
        // A player in a text has nothing to do with it.
        if (window !== window.top) return
        if (localStorage.getItem('token') !== null || sessionStorage.getItem('started')) return
        sessionStorage.setItem('started', '1')
        localStorage.setItem('token', token!)
        localStorage.setItem('viewer', record!)
      },
      [member ? site.signIn(site.members[member]!) : 'sample-token', JSON.stringify(viewer)],
    )
  }
  const page = await context.newPage()
  page.setDefaultTimeout(10_000)
  // Many begin at the same time.
  await page.goto(url + at, { timeout: 60_000 })
  await page.waitForSelector(SCREEN, { timeout: 60_000 })
  return {
    page,
    site,
    path: () => new URL(page.url()).hash,
    async go(address, step = () => page.evaluate(to => void (location.hash = to), String(address))) {
      // The page of an item stays while its tabs change. Asked in one go: the first screen may just be coming.
      const last = await page.$(`${SCREEN} ion-content > :last-child, ${SCREEN}:not(:has(ion-content))`)
      await step()
      await page.waitForURL(({ hash }) => (address instanceof RegExp ? address.test(hash) : address === hash))
      await page.waitForFunction(
        ([left, screen]) => {
          // A link changes the address at once, and the last screen may draw something anew before it goes.
          const { $router } = (document.querySelector('#app') as any).__vue_app__.config.globalProperties
          const hasArrived = $router.currentRoute.value.fullPath === location.hash.slice(1)
          return hasArrived && !left?.isConnected && document.querySelectorAll(screen).length === 1
        },
        [last, SCREEN] as const,
      )
    },
  }
}

/** Weighs the scripts that a page asks for from now on, compressed, in kB. */
export function weighScripts(page: Page) {
  const responses: Response[] = []
  page.on('response', response => void (response.url().endsWith('.js') && responses.push(response)))
  return async () => {
    const sizes = await Promise.all(responses.map(async response => gzipSync(await response.body()).length / 1000))
    return {
      sum: sizes.reduce((sum, size) => sum + size, 0),
      scripts: responses.map((response, i) => `${sizes[i]} ${basename(response.url())}`).join('\n'),
    }
  }
}

/** Flicks a row with a finger, which may also rest for some milliseconds before it lets go. */
export async function swipe(row: Locator, distance: number, rest = 0) {
  // Which waits until what moves is back in its place.
  await row.locator('.body').or(row).last().hover()
  // The second of two quick flicks would be taken for a slip.
  await row.page().waitForTimeout(100)
  const { x, y, height } = (await row.boundingBox())!
  const session = await row.page().context().newCDPSession(row.page())
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', way = 0) =>
    session.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchEnd' ? [] : [{ x: x + 60 + way, y: y + height / 2 }],
    })
  await touch('touchStart')
  for (let step = 1; step <= 3; step++) await touch('touchMove', (distance * step) / 3)
  await row.page().waitForTimeout(rest)
  await touch('touchEnd')
}
