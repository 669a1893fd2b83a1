import type { Page, Request } from 'playwright-core'
import type { Router } from 'vue-router'

declare global {
  interface Window {
    router: Router
  }
}

const LONGEST_LOAD = 8000

/** What the packages declare: a new screen comes along by itself, and `sample` says where it has something to show. */
export async function listScreens(page: Page) {
  await page.evaluate(async () => {
    window.router = (document.querySelector('#app') as any).__vue_app__.config.globalProperties.$router
    // Only the first screen comes before all packages.
    await window.router.push('/app/privacy')
  })
  return page.evaluate(() =>
    window.router.getRoutes().map(({ path, meta: { sample, history, signedOut, endsSession } }) => ({
      address: sample ? `/app${sample}` : path,
      isReturnedTo: history !== false && !signedOut,
      endsSession,
    })),
  )
}

/** Waits until everything has come and stands still, and tells what doesn't. */
export function watchLoading(page: Page): () => Promise<string | undefined> {
  const waiting = new Set<Request>()
  page.on('request', request => waiting.add(request))
  page.on('requestfinished', request => waiting.delete(request))
  page.on('requestfailed', request => waiting.delete(request))
  return async () => {
    const start = Date.now()
    for (let still = 0; still < 4; still++) {
      const state = (await page.evaluate(findMovement)) ?? (waiting.size ? 'waits for an answer' : undefined)
      if (state) still = -1
      if (Date.now() - start > LONGEST_LOAD) return state
    }
  }
}

/** Whatever moves without end, such as grey shapes, stands for something that is loading. */
async function findMovement(): Promise<string | undefined> {
  await new Promise(done => requestAnimationFrame(done))
  const isEndless = ({ effect }: Animation) => effect?.getTiming().iterations === Infinity
  const animations = document.getAnimations()
  for (const animation of animations) if (!isEndless(animation)) animation.finish()
  const spinners = [...document.querySelectorAll('ion-spinner')]
  if (animations.some(isEndless) || spinners.some(spinner => spinner.checkVisibility({ visibilityProperty: true })))
    return 'goes on loading'
  if (document.querySelector('[data-left]')) return 'shows a dialog of the screen before'
}
