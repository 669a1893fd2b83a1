import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { AxeResults, RunOptions } from 'axe-core'
import { expect, it } from 'vitest'
import { type Fault, Site } from '../../../site/site.ts'
import { trackLoading, listScreens } from '../all-screens.ts'
import { type Journey, openApp } from '../../app.ts'
import { findUntranslated, markedTexts, collectSiteTexts } from './own-texts.ts'

const axe = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')

/** How many browser pages work at the same time. */
const PAGES = 4
/** The screen that the app opens if the member has no permission for another one. */
const PRIVATE_PAGE = '/app/core/private-page'

declare global {
  interface Window {
    axe: { run: (options: RunOptions) => Promise<AxeResults> }
  }
}

/**
 * Defines a test that opens all screens, perhaps with a certain fault in all responses. It finds errors, missing
 * translations and overlapping texts, and checks the accessibility. Each such test has its own file, so that they run in
 * parallel.
 */
export const testEveryScreen = (how: string, fault?: Fault): void =>
  it(`opens every screen ${how}`, async () => {
    // Nobody is signed in on one of the pages. It opens the screens that would sign the member out.
    const apps = await Promise.all(Array.from({ length: 1 + PAGES }, (_, i) => openAppForChecks(i > 0)))
    const [screens] = await Promise.all(apps.map(({ page }) => listScreens(page)))
    const groups = apps.map((_app, group) =>
      screens!.filter(({ endsSession }, i) => group === (endsSession ? 0 : 1 + (i % PAGES))),
    )
    const faults = await Promise.all(apps.map((app, i) => checkScreens(app, groups[i]!, fault)))
    expect(faults.flat().join('\n')).toBe('')
  })

async function openAppForChecks(signedIn: boolean) {
  const site = new Site()
  site.next('core/phrases', { reply: markedTexts })
  const siteTexts = collectSiteTexts(site)
  const app = await openApp({ at: signedIn ? '#/app/goal/welcomes' : '#/app/signup', signedIn, site, lang: 'en_GB' })
  await app.page.evaluate(axe)
  return { ...app, siteTexts }
}

/** Opens screens one after another in one page, and returns what is wrong with them. */
async function checkScreens(
  { page, site, siteTexts }: Journey & { siteTexts: Set<string> },
  screens: { address: string }[],
  fault?: Fault,
) {
  site.always = fault
  const seen: string[] = []
  page.on('pageerror', error => seen.push(`throws: ${error.message}`))
  page.on('console', message => {
    const text = message.text()
    if (message.type() === 'error' && !text.startsWith('Failed to load resource'))
      seen.push(`throws: ${text.split('\n')[0]}`)
  })
  page.on('request', request => {
    const api = new URL(request.url()).searchParams.get('request')
    if (api && !site.hasHandler(api)) seen.push(`sends the request "${api}", which no file in site/answers/ handles`)
  })

  const settle = trackLoading(page)
  const looks = new Set<string>()
  const faults: string[] = []
  for (const { address } of screens) {
    const route = await page.evaluate(markDialogsAndOpenScreen, address)
    if (route !== address && route === PRIVATE_PAGE)
      seen.push('is not allowed: add its permission to "allows" in its file in site/answers/')
    // An alert covers the screen, so it's closed first.
    const state = (await settle()) || ((await page.evaluate(closeAlerts)) ? await settle() : undefined)
    const hasOddValues = typeof fault === 'object'
    const find = async () => [
      ...(await page.evaluate(findScreenFaults, hasOddValues)),
      ...(await page.evaluate(findFaultsWithLargeText)),
      ...(await findUntranslated(page, siteTexts)),
    ]
    // After a refusal, the app may return to a screen that was checked before. Such a screen isn't checked again.
    const look = await page.evaluate(() => document.querySelector('.screen > .ion-page')?.innerHTML ?? '')
    if (state) seen.push(state)
    else if (!look || !looks.has(look)) seen.push(...(await find()))
    looks.add(look)
    const shown = new URL(page.url()).hash.slice(1)
    const place = shown === address ? address : `${address} → ${shown}`
    faults.push(...seen.splice(0).map(what => `${place} ${what}`))
  }
  return faults
}

/**
 * Opens a screen, and returns the address that this led to. Before that, it marks the open dialogs with `data-left`, so that
 * `settle` waits until they have closed. This and all functions below run in the page.
 */
async function markDialogsAndOpenScreen(address: string): Promise<string> {
  for (const dialog of document.querySelectorAll<HTMLElement>('ion-modal, ion-action-sheet')) dialog.dataset.left = ''
  await window.router.push(address)
  return window.router.currentRoute.value.fullPath
}

function closeAlerts(): number {
  const alerts = document.querySelectorAll<HTMLIonAlertElement>('ion-alert')
  for (const alert of alerts) {
    alert.dataset.left = ''
    void alert.dismiss()
  }
  return alerts.length
}

async function findScreenFaults(hasOddValues: boolean): Promise<string[]> {
  const screen = document.querySelector<HTMLElement>('.screen > .ion-page')
  const content = screen?.querySelector<HTMLElement>('.body') ?? screen
  if (!content?.innerText.trim() && !content?.querySelector('img, svg, video, iframe, textarea')) return ['stays blank']
  // With odd values in the responses, buttons can lose their names, which the check below would report. So this only looks
  // for texts such as "[object Object]".
  if (hasOddValues) return content.innerText.match(/\[object.*|\{ ".*/g) ?? []
  // `CutText` hides itself if its text is empty. This finds texts that it has hidden by mistake.
  const isHiddenByMistake = (text: Element) =>
    text.textContent.trim() && !text.checkVisibility() && text.parentElement!.parentElement!.checkVisibility()
  const hidden = [...content.querySelectorAll('.rich-text')].find(isHiddenByMistake)
  if (hidden) return [`hides a text of the site: ${hidden.textContent.slice(0, 80)}`]

  // The site's search also finds lotteries, which the app can't open.
  const links = [...screen!.querySelectorAll<HTMLAnchorElement>('a[href^="#/app/"]:not([href*="/lottery/"])')]
  const deadLink = links.find(({ hash }) => !window.router.resolve(hash.slice(1)).matched.length)
  if (deadLink) return [`has a link to ${deadLink.hash}, but no screen has such an address`]

  const { violations } = await window.axe.run({
    runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa'],
    // The app can't be zoomed. Its text follows the text size that is set on the phone.
    rules: { 'meta-viewport': { enabled: false } },
    resultTypes: ['violations'],
  })
  return violations.flatMap(({ id, help, nodes }) => nodes.map(({ html }) => `${help} (${id}): ${html.slice(0, 200)}`))
}

/** Doubles the text size, and returns texts that overlap others or make the screen scroll sideways. */
async function findFaultsWithLargeText(): Promise<string[]> {
  const screen = document.querySelector('.screen > .ion-page')
  if (!screen) return []
  const root = document.documentElement
  root.style.fontSize = '200%'
  const faults: string[] = []
  for (const content of screen.querySelectorAll('ion-content')) {
    const { scrollWidth, clientWidth } = await content.getScrollElement()
    if (scrollWidth > clientWidth) faults.push('scrolls sideways with large letters')
  }

  const texts = document.createTreeWalker(screen, NodeFilter.SHOW_TEXT)
  const lines: { node: Node; left: number; right: number; top: number; bottom: number }[] = []
  while (texts.nextNode()) {
    const node = texts.currentNode
    const parent = node.parentElement!
    const isSeen = parent.checkVisibility({ opacityProperty: true, visibilityProperty: true })
    if (!node.textContent!.trim() || !isSeen || parent.closest('.float-button')) continue
    const frames: DOMRect[] = []
    for (let frame = parent; frame !== screen; frame = frame.parentElement!)
      if (frame.tagName === 'ION-CONTENT' || getComputedStyle(frame).overflow !== 'visible')
        frames.push(frame.getBoundingClientRect())
    const range = document.createRange()
    range.selectNode(node)
    for (const line of range.getClientRects()) {
      const left = Math.max(line.left, ...frames.map(frame => frame.left))
      const right = Math.min(line.right, ...frames.map(frame => frame.right))
      const top = Math.max(line.top, ...frames.map(frame => frame.top))
      const bottom = Math.min(line.bottom, ...frames.map(frame => frame.bottom))
      const below = lines.find(
        other =>
          other.node !== node &&
          Math.min(right, other.right) - Math.max(left, other.left) > 2 &&
          // The lines of a text can overlap a little.
          Math.min(bottom, other.bottom) - Math.max(top, other.top) > 8,
      )
      if (below) faults.push(`has "${node.textContent}" over "${below.node.textContent}" with large letters`)
      lines.push({ node, left, right, top, bottom })
    }
  }
  root.style.fontSize = ''
  return faults
}
