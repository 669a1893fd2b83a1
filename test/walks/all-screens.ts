import type { Page, Request } from 'playwright-core'

/** How long a screen may load, in milliseconds. */
const LONGEST_LOAD = 8000

/** Opens the page about privacy, because the app loads all packages as soon as a second screen opens. */
export const loadPackages = (page: Page) => page.evaluate(async () => void (await window.router.push('/app/privacy')))

/** Loads all packages, and returns the screens that they declare. A path with parameters is replaced by its `sample`. */
export async function listScreens(page: Page) {
  await loadPackages(page)
  return page.evaluate(() => {
    const screens = window.router.getRoutes().filter(route => !route.redirect)
    return screens.map(({ path, meta: { sample, history, signedOut, endsSession } }) => ({
      address: sample ? `/app${sample}` : path,
      isReturnedTo: history !== false && !signedOut,
      endsSession,
    }))
  })
}

/**
 * Returns a function that waits until the screen has loaded and nothing moves any more. If that takes too long, it returns
 * what the screen is still doing.
 */
export function trackLoading(page: Page): () => Promise<string | undefined> {
  const waiting = new Set<Request>()
  page.on('request', request => waiting.add(request))
  page.on('requestfinished', request => waiting.delete(request))
  page.on('requestfailed', request => waiting.delete(request))
  return async () => {
    const start = Date.now()
    for (let still = 0; still < 4; still++) {
      const state = (await page.evaluate(findActivity)) ?? (waiting.size ? 'waits for a response' : undefined)
      if (state) still = -1
      if (Date.now() - start > LONGEST_LOAD) return state
    }
  }
}

/**
 * Runs in the page. Skips to the end of all animations, and returns what the screen is still doing. Animations without
 * an end, such as those of placeholders and spinners, show that something is loading.
 */
async function findActivity(): Promise<string | undefined> {
  await new Promise(done => requestAnimationFrame(done))
  const isEndless = ({ effect }: Animation) => effect?.getTiming().iterations === Infinity
  const animations = document.getAnimations()
  for (const animation of animations) if (!isEndless(animation)) animation.finish()
  const spinners = [...document.querySelectorAll('ion-spinner')]
  if (animations.some(isEndless) || spinners.some(spinner => spinner.checkVisibility({ visibilityProperty: true })))
    return 'is still loading'
  // `test-every-screen.ts` marks the dialogs of the previous screen with this attribute.
  if (document.querySelector('[data-left]')) return 'shows a dialog of the previous screen'
}
