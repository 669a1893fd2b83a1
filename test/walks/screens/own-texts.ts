import type { Page } from 'playwright-core'
import type { Site } from '../../../site/site.ts'

const files = import.meta.glob<string>(['/app/**/*.{ts,vue}', '!**/*.test.ts'], {
  query: '?raw',
  import: 'default',
  eager: true,
})

/** Whatever stands in quotes in the code and looks like a text. */
const texts = Object.values(files)
  .flatMap(code => [...code.matchAll(/'((?:[^'\\\n]|\\.)*)'/g), ...code.matchAll(/"((?:[^"\\\n]|\\.)*)"/g)])
  .map(([, text]) => text!.replace(/\\n/g, '\n').replace(/\\(.)/g, '$1'))
  .filter(text => /^[“%]?[a-z][^/]/i.test(text) && /^\W*[A-Z]|\s/.test(text))
const own = new Set(texts)

/** The names of others are the same in all languages. */
const names = ['Aimwell', 'Facebook', 'Instagram', 'Twitter']

/** The site's phrases in a language in which every text of the app's own is marked: "‹Save›". */
export const markedTexts = Object.fromEntries([...own].map(text => [text, `‹${text}›`]))

/** Answers what all replies so far have said. */
export function listen(site: Site): Set<string> {
  const said = new Set<string>()
  const take = (value: unknown) => {
    if (typeof value === 'string') said.add(value)
    else if (value && typeof value === 'object') Object.values(value).forEach(take)
  }
  take(site.members)
  const handle = site.handle.bind(site)
  site.handle = async call => {
    const reply = await handle(call)
    if (call.api !== 'core/phrases') take(reply)
    return reply
  }
  return said
}

/** The app's own texts that are on the screen without a mark. Nobody has translated them. */
export async function findUntranslated(page: Page, said: Set<string>): Promise<string[]> {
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
  const site = [...said].join()
  return [...new Set(pieces)]
    .filter(text => own.has(text) && !site.includes(text) && !names.includes(text))
    .map(text => `doesn't translate "${text}"`)
}
