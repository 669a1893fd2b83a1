import { readList, readText } from '@/global/request/values'
import { parse } from '@/global/request/reply'
import { escapeHTML, plainLines } from '@/global/text/markup'
import type { Outgoing } from './outgoing'

/*
 * Servers don't leave texts as they are: ":D" becomes a picture, a rude word "****", a link gets shorter, and what they
 * can't store is missing, such as the end of a long one. So words are only a weak sign that a message is what was sent.
 * But where they differ without such a reason, it's another one: the member may be writing on the website at the same
 * time.
 */

/** Nothing in the message speaks against it, but nothing for it either. */
export const WORDLESS = 4

/** No server cuts off shorter texts. */
const SHORTEST_CUT = 100

const PICTURE = '\u{1f642}'
const LINK = '://'
const isHidden = (word: string) => word.includes('**')

/** Without the signs between them. Where the server has put pictures, whatever begins with a sign may have been one. */
function readWords(markup: string, hasPictures: boolean): string[] {
  const read = (part: string) => {
    if (/:\/\/|[\p{L}\p{N}]\.\p{L}{2}/u.test(part)) return LINK
    if (isHidden(part)) return part
    return (hasPictures ? part.replace(/[^\p{L}\p{N}].*/u, '') : part).replace(/[^\p{L}\p{N}]+/gu, '')
  }
  // Some servers turn "&" into "&amp;" once more.
  return plainLines(plainLines(markup)).toLowerCase().split(/\s+/).map(read).filter(Boolean)
}

const splitWords = (markup: string) => plainLines(markup).replace(/[^\p{L}\p{N}]+/gu, ' ')

function compareTexts(said: string, sent: string): number {
  const text = plainLines(said)
  if (text === plainLines(sent)) return 0
  // Signs alone may have become a picture or be missing, but don't turn into others.
  if (!/[\p{L}\p{N}]|^[\s?*\ufffd\u{1f642}]*$/u.test(text)) return Infinity
  const isWordless = readWords(said, true).every(word => word === LINK || isHidden(word))
  if (!isWordless && splitWords(said) === splitWords(sent)) return 1
  for (const hasPictures of text.includes(PICTURE) ? [false, true] : [false]) {
    const [there, all] = [said, sent].map(markup => readWords(markup, hasPictures)) as [string[], string[]]
    const isCut = text.length >= SHORTEST_CUT && there.length < all.length
    const here = isCut ? all.slice(0, there.length) : all
    const isSame = (word: string, i: number) =>
      isHidden(word) || word === here[i] || (isCut && i === here.length - 1 && here[i]!.startsWith(word))
    if (there.join('') !== here.join('') && !(there.length === here.length && there.every(isSame))) continue
    const isAsLong = there.join('').length === here.join('').length
    // Pictures are made of ":D" rather than of what is one already.
    const isPicture = text.includes(PICTURE) && /\p{Extended_Pictographic}/u.test(sent)
    return (isWordless ? WORDLESS : 2 + Number(hasPictures)) + (isAsLong && !isPicture ? 0 : 0.5)
  }
  return Infinity
}

/**
 * How far a message is from what was sent: 0 if they are the same, and Infinity if it can't be this one. `toTyped` turns
 * the pictures that are known back into their signs.
 */
export function compare(
  { text, sticker, files }: Outgoing,
  message: Record<string, any>,
  toTyped: (markup: string) => string,
): number {
  const kind = message.sType || message.type
  const said = readText(message.sMessage ?? message.sText)
  if (files) {
    const ids = readList(parse(readText(message.data))).map(({ id }) => id)
    return kind === 'file' && String(ids) === String(files.map(({ id }) => id)) ? 0 : Infinity
  }
  if (sticker && kind === 'sticker') return Number(!said.includes(sticker.name))
  if (sticker || ['sticker', 'file'].includes(kind)) return Infinity
  const typed = toTyped(said)
    .replace(/<img\b[^>]*>/gi, PICTURE)
    .replace(/<a\b[^<>]*\bhref="(https?:[^"<]*)"[^<]*<\/a>/gi, '$1')
  return compareTexts(typed, escapeHTML(text))
}
