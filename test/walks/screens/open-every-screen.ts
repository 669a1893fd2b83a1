import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { AxeResults, RunOptions } from 'axe-core'
import { expect, it } from 'vitest'
import { type Fault, Site } from '../../../site/site.ts'
import { listScreens, watchLoading } from '../all-screens.ts'
import { type Journey, openApp } from '../../app.ts'
import { findUntranslated, listen, markedTexts } from './own-texts.ts'

const axe = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')

/** So many pages go through the screens at once. */
const PAGES = 4
/** Where the app leads when the site doesn't allow a screen. */
const PRIVATE_PAGE = '/app/core/private-page'

declare global {
  interface Window {
    axe: { run: (options: RunOptions) => Promise<AxeResults> }
  }
}

/** A file for each way, so that they go on side by side. */
export const openEveryScreen = (how: string, fault?: Fault): void =>
  it(`opens every screen ${how}`, async () => {
    // One without a session, for the screens that would end it.
    const apps = await Promise.all(Array.from({ length: 1 + PAGES }, (_, i) => open(i > 0)))
    const [screens] = await Promise.all(apps.map(({ page }) => listScreens(page)))
    const groups = apps.map((_app, group) =>
      screens!.filter(({ endsSession }, i) => group === (endsSession ? 0 : 1 + (i % PAGES))),
    )
    const faults = await Promise.all(apps.map((app, i) => visit(app, groups[i]!, fault)))
    expect(faults.flat().join('\n')).toBe('')
  })

async function open(signedIn: boolean) {
  const site = new Site()
  site.next('core/phrases', { reply: markedTexts })
  const said = listen(site)
  const app = await openApp({ at: signedIn ? '#/app/goal/welcomes' : '#/app/signup', signedIn, site, lang: 'en_GB' })
  await app.page.evaluate(axe)
  return { ...app, said }
}

/** Opens screens one after another in one page, and tells what is wrong with them. */
async function visit(
  { page, site, said }: Journey & { said: Set<string> },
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
    if (api && !site.knows(api)) seen.push(`asks the stand-in for "${api}", which it does not know`)
  })

  const settle = watchLoading(page)
  const looks = new Set<string>()
  const faults: string[] = []
  for (const { address } of screens) {
    const route = await page.evaluate(openScreen, address)
    if (route !== address && route === PRIVATE_PAGE)
      seen.push('is not allowed: its file in site/ lacks the action among "allows"')
    // A message hides the screen until somebody has read it.
    const state = (await settle()) || ((await page.evaluate(closeAlerts)) ? await settle() : undefined)
    const isSpoilt = typeof fault === 'object'
    const find = async () => [
      ...(await page.evaluate(findFaults, isSpoilt)),
      ...(await page.evaluate(findCrowdedTexts)),
      ...(await findUntranslated(page, said)),
    ]
    // A refusal may lead back to another screen: it looks the same as before.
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

/** Runs in the page, as all below. */
async function openScreen(address: string): Promise<string> {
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

async function findFaults(isSpoilt: boolean): Promise<string[]> {
  const screen = document.querySelector<HTMLElement>('.screen > .ion-page')
  const content = screen?.querySelector<HTMLElement>('.body') ?? screen
  if (!content?.innerText.trim() && !content?.querySelector('img, svg, video, iframe, textarea')) return ['stays blank']
  // Nobody can name a button after a text that isn't there.
  if (isSpoilt) return content.innerText.match(/\[object.*|\{ ".*/g) ?? []
  const isHidden = (text: Element) =>
    text.textContent.trim() && !text.checkVisibility() && text.parentElement!.parentElement!.checkVisibility()
  const hidden = [...content.querySelectorAll('.rich-text')].find(isHidden)
  if (hidden) return [`hides a text of the site: ${hidden.textContent.slice(0, 80)}`]

  const { violations } = await window.axe.run({
    runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa'],
    // An app has no zoom of its own: its letters follow the phone's text size.
    rules: { 'meta-viewport': { enabled: false } },
    resultTypes: ['violations'],
  })
  return violations.flatMap(({ id, help, nodes }) => nodes.map(({ html }) => `${help} (${id}): ${html.slice(0, 200)}`))
}

/** With letters of twice the size nothing runs out of the screen or over other words. */
async function findCrowdedTexts(): Promise<string[]> {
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
          // The lines of a text may touch.
          Math.min(bottom, other.bottom) - Math.max(top, other.top) > 8,
      )
      if (below) faults.push(`has "${node.textContent}" over "${below.node.textContent}" with large letters`)
      lines.push({ node, left, right, top, bottom })
    }
  }
  root.style.fontSize = ''
  return faults
}
