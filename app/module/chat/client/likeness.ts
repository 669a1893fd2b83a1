import { readList, readText } from '@/global/request/values'
import { parse } from '@/global/request/reply'
import { escapeHTML, plainLines } from '@/global/text/markup'
import type { Outgoing } from './outgoing'

const PICTURE = '\u{1f642}'

/** Servers don't leave every word as it is. What begins so may have become this sign: a picture, "?" or "****". */
const changed: Record<string, RegExp> = {
  [PICTURE]: /^[^\p{L}\p{N}]/u,
  '?': /^\p{Extended_Pictographic}/u,
  '*': /^\p{L}/u,
}

/** No server cuts off shorter texts. */
const SHORTEST_CUT = 100

/** Some servers turn "&" into "&amp;" once more, or take out what looks like markup. */
const readWords = (markup: string) =>
  plainLines(plainLines(markup))
    .replace(/\bhttps?:\/\//g, '')
    .split(/\s+/)

function isSameText(said: string, sent: string): boolean {
  const [there, typed] = [readWords(said), readWords(sent)]
  const isCut = said.length >= SHORTEST_CUT && there.length <= typed.length
  const end = isCut ? there.pop()!.replace(/(?:\.{3}|…)$/, '') : ''
  if (isCut ? !typed[there.length]!.startsWith(end) : there.length !== typed.length) return false
  const isChanged = (word: string, i: number) => {
    const [start, sign] = word.split(/([\u{1f642}?*])/u) as [string, string?]
    return !!sign && typed[i]!.startsWith(start) && changed[sign]!.test(typed[i]!.slice(start.length))
  }
  const isTyped = (word: string, i: number) => word === typed[i]
  // A rude word says nothing by itself.
  const isKnown = !said.includes('**') || there.some(isTyped)
  return isKnown && there.every((word, i) => isTyped(word, i) || isChanged(word, i))
}

/** Whether a message of the member's may be what was sent. Where that isn't certain, it's another one. */
export function isSame({ text, sticker, photos }: Outgoing, message: Record<string, any>): boolean {
  const kind = message.sType || message.type
  const said = readText(message.sMessage ?? message.sText)
  if (photos) {
    const ids = readList(parse(readText(message.data))).map(({ id }) => id)
    return kind === 'file' && String(ids) === String(photos.map(({ file }) => file?.id))
  }
  if (sticker) return kind === 'sticker' && said.includes(sticker.name)
  const typed = said.replace(/<img\b[^>]*>/gi, PICTURE).replace(/<a\b[^<>]*\bhref="(https?:[^"<]*)"[^<]*<\/a>/gi, '$1')
  return !['sticker', 'file'].includes(kind) && isSameText(typed, escapeHTML(text))
}
