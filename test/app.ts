import { accessSync, constants } from 'node:fs'
import { basename, delimiter, join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { type Browser, chromium, type Locator, type Page, type Response } from 'playwright-core'
import { preview } from 'vite'
import { onTestFinished } from 'vitest'
import type { Router } from 'vue-router'
import { sitePlugin } from '../site/server.ts'
import { Site } from '../site/site.ts'

const programs = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
]

/** Starts the browser that CHROME_PATH names, else the first one in PATH, else Chrome from its usual folder. */
export async function launchBrowser(): Promise<Browser> {
  const paths = (process.env.PATH ?? '').split(delimiter).flatMap(folder => programs.map(name => join(folder, name)))
  const executablePath = process.env.CHROME_PATH || paths.find(isExecutable)
  if (executablePath) return chromium.launch({ executablePath })
  return chromium.launch({ channel: 'chrome' }).catch(cause => {
    throw new Error(
      'The journeys need Chromium or Chrome. Install one ("apt-get install chromium" on Debian and Ubuntu) ' +
        'or name its program in CHROME_PATH.',
      { cause },
    )
  })
}

function isExecutable(path: string) {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}

let browser: Promise<Browser> | undefined

/** Returns the browser that all test files of this worker share. It closes together with the worker. */
const getBrowser = () => (browser ??= launchBrowser())

declare global {
  interface Window {
    /** The app's router, which exists as soon as the app has started. */
    readonly router: Router
    /** Set by `go`. Undefined if the app has started again since. */
    previousRoute?: Router['currentRoute']['value']
  }
}

export interface Journey {
  page: Page
  site: Site
  path: () => string
  /**
   * Opens the screen with this address, or performs `step`, such as a tap, which must lead there. Returns once the screen is
   * shown. Until then the previous screen stays visible, and tests could find its buttons and fields instead.
   */
  go: (address: string | RegExp, step?: () => Promise<unknown>) => Promise<void>
}

interface Start {
  /** The address that the app starts with, such as "#/app/goals". */
  at?: string
  /** False if nobody is signed in. */
  signedIn?: boolean
  /** The member who is signed in, by their index in `site.members`. By default that's the sample member. */
  member?: number
  /** The language that the member has chosen. */
  lang?: string
  /** The site of another app, for tests with two members. By default each app has a site of its own. */
  site?: Site
  /** Changes the site before the app starts. */
  prepare?: (site: Site) => void
}

/** Opens the built app in a browser page of a phone's size, connected to a stand-in for the site. */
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
    // No compression: it would take the server longer than everything else it does.
    extraHTTPHeaders: { 'accept-encoding': 'identity' },
  })
  onTestFinished(async ({ task }) => {
    // After a timeout, logs what is on the page: the expected element may have another name.
    const isMissing = task.result?.errors?.some(({ name, cause }) => name === 'TimeoutError' || cause)
    if (isMissing) console.log(page.url(), await page.locator('body').ariaSnapshot().catch(String))
    await context.close()
    await server.close()
  })

  const { port } = server.httpServer.address() as { port: number }
  const url = `http://127.0.0.1:${port}/`
  await context.addInitScript(() => {
    const getRouter = () => (document.querySelector('#app') as any)?.__vue_app__?.config.globalProperties.$router
    Object.defineProperty(window, 'router', { get: getRouter })
  })
  if (lang) await context.addInitScript(lang => window === window.top && localStorage.setItem('lang', lang), lang)
  if (signedIn) {
    const { sPassword, ...viewer } = site.members[member]!
    await context.addInitScript(
      ([token, record]) => {
        // This runs at each load of the page, and in embedded video players. It signs in only at the page's first load,
        // because tests can sign out later.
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
  // Long timeouts, because many tests start at the same time.
  await page.goto(url + at, { timeout: 60_000 })
  await page.waitForSelector('.screen > .ion-page', { timeout: 60_000 })
  return {
    page,
    site,
    path: () => new URL(page.url()).hash,
    async go(address, step = () => page.evaluate(to => void (location.hash = to), String(address))) {
      await page.waitForFunction(() => (window.previousRoute = window.router?.currentRoute.value))
      await step()
      // The router sets its current route only when the new screen opens. `location.hash` can change long before that.
      await page.waitForFunction(address => {
        const route = window.router?.currentRoute.value
        if (!route || route === window.previousRoute) return false
        const hash = '#' + route.fullPath
        return typeof address === 'string' ? address === hash : address.test(hash)
      }, address)
    },
  }
}

/** Returns a function that measures the compressed size of all scripts which the page has loaded since this call, in kB. */
export function startMeasuringScripts(page: Page) {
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

/** Swipes a row sideways. The finger stays on it for `rest` milliseconds at the end of the swipe. */
export async function swipe(row: Locator, distance: number, rest = 0) {
  // `hover` waits until the row has stopped moving.
  await row.locator('.body').or(row).last().hover()
  // The app ignores the second of two very quick swipes as an accident.
  await row.page().waitForTimeout(100)
  const { x, y, height } = (await row.boundingBox())!
  const session = await row.page().context().newCDPSession(row.page())
  const sendTouch = (type: 'touchStart' | 'touchMove' | 'touchEnd', offset = 0) =>
    session.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchEnd' ? [] : [{ x: x + 60 + offset, y: y + height / 2 }],
    })
  await sendTouch('touchStart')
  for (let step = 1; step <= 3; step++) await sendTouch('touchMove', (distance * step) / 3)
  await row.page().waitForTimeout(rest)
  await sendTouch('touchEnd')
}
