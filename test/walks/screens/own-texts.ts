import type { Page } from 'playwright-core'
import type { Site } from '../../../site/site.ts'

const files = import.meta.glob<string>(['/app/**/*.{ts,vue}', '!**/*.test.ts'], {
  query: '?raw',
  import: 'default',
  eager: true,
})

/** All quoted strings in the code that look like texts for members. */
const texts = Object.values(files)
  .flatMap(code => [...code.matchAll(/'((?:[^'\\\n]|\\.)*)'/g), ...code.matchAll(/"((?:[^"\\\n]|\\.)*)"/g)])
  .map(([, text]) => text!.replace(/\\n/g, '\n').replace(/\\(.)/g, '$1'))
  .filter(text => /^[“%]?[a-z][^/]/i.test(text) && /^\W*[A-Z]|\s/.test(text))
const own = new Set(texts)

/** Names, which are the same in all languages. */
const names = ['Aimwell', 'Facebook', 'Instagram', 'Twitter']

/** Translations for a test language in which each of the app's own texts has marks around it, such as "‹Save›". */
export const markedTexts = Object.fromEntries([...own].map(text => [text, `‹${text}›`]))

/** Returns a set that collects all texts in the site's responses. */
export function collectSiteTexts(site: Site): Set<string> {
  const siteTexts = new Set<string>()
  const collectTexts = (value: unknown) => {
    if (typeof value === 'string') siteTexts.add(value)
    else if (value && typeof value === 'object') Object.values(value).forEach(collectTexts)
  }
  collectTexts(site.members)
  const handle = site.handle.bind(site)
  site.handle = async call => {
    const reply = await handle(call)
    if (call.api !== 'core/phrases') collectTexts(reply)
    return reply
  }
  return siteTexts
}

/** Returns the app's own texts that are on the screen without the marks of `markedTexts`, and so weren't translated. */
export async function findUntranslated(page: Page, siteTexts: Set<string>): Promise<string[]> {
  const shown = await page.evaluate(() => {
    const texts: string[] = []
    const walk = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
    while (walk.nextNode()) {
      const { parentElement, textContent } = walk.currentNode
      if (!parentElement!.closest('style, script')) texts.push(textContent!)
    }
    const attributes = ['aria-label', 'placeholder', 'alt', 'title']
    for (const element of document.body.querySelectorAll(attributes.map(name => `[${name}]`).join()))
      texts.push(...attributes.flatMap(name => element.getAttribute(name) ?? []))
    return texts
  })
  const pieces = shown
    .flatMap(text => text.replace(/‹[^›]*(›|$)|^[^‹]*›/g, '·').split(/[·•:]/))
    .map(text => text.trim())
  const site = [...siteTexts].join()
  return [...new Set(pieces)]
    .filter(text => own.has(text) && !site.includes(text) && !names.includes(text))
    .map(text => `doesn't translate "${text}"`)
}
