import { plainText } from './markup'

/** Neither text nor picture: what is left in a box for markup once somebody has emptied it. */
export const isBlank = (html: string): boolean => !plainText(html) && !/<(?:img|iframe)\b/i.test(html)

/** Empty, they still are something: a cell keeps the others of its row in their columns. */
const lasting = 'br, hr, img, iframe, td, th'

/** Takes out what browsers leave in a text that is being edited: hard spaces, and elements that hold nothing. */
export function tidyEdited(html: string): string {
  const { content } = Object.assign(document.createElement('template'), { innerHTML: html })
  const texts = document.createTreeWalker(content, NodeFilter.SHOW_TEXT)
  while (texts.nextNode()) {
    const text = texts.currentNode as Text
    text.data = text.data.replace(/\s+/g, run => (run.includes('\u00a0') ? ' ' : run))
  }
  for (const element of content.querySelectorAll(`:not(${lasting})`))
    if (!element.childElementCount && !element.textContent.trim()) element.replaceWith(...element.childNodes)
  const place = document.createElement('div')
  place.append(content)
  return place.innerHTML
}

/** Styles from outside could cover the app, so they wait in another attribute while a text is edited. */
export function hideStyles(html: string): string {
  if (!/\bstyle\b/i.test(html)) return html
  const template = Object.assign(document.createElement('template'), { innerHTML: html })
  for (const element of template.content.querySelectorAll('[style]')) {
    element.setAttribute('data-style', element.getAttribute('style')!)
    element.removeAttribute('style')
  }
  return template.innerHTML
}

/** Puts them back into what goes to the site. */
export function showStyles(text: Element): void {
  for (const element of text.querySelectorAll('[data-style]')) {
    element.setAttribute('style', element.getAttribute('data-style')!)
    element.removeAttribute('data-style')
  }
}
