import { readList, readText } from '@/global/request/values'
import { tryParseJson } from '@/global/request/reply'
import { escapeHTML, plainLines } from '@/global/text/markup'
import type { Outgoing } from './outgoing'

/** Takes the place of each picture in a text, so that the text can be compared. */
const PICTURE = '\u{1f642}'

/**
 * Some servers replace what the member has typed: emoticons and emojis by a picture, emojis by "?", rude words by "****".
 * For each of these signs, the pattern matches the start of what the member may have typed.
 */
const replaced: Record<string, RegExp> = {
  [PICTURE]: /^[^\p{L}\p{N}]/u,
  '?': /^\p{Extended_Pictographic}/u,
  '*': /^\p{L}/u,
}

/** Some servers cut off long texts, but none that are shorter than this. */
const SHORTEST_CUT = 100

/** Removes the markup twice, because some servers escape "&" twice, and some remove typed text that looks like a tag. */
const readWords = (markup: string) =>
  plainLines(plainLines(markup))
    .replace(/\bhttps?:\/\//g, '')
    .split(/\s+/)

/** Returns whether `received` is the typed word, perhaps with a part that the server has replaced. */
function matchesTypedWord(received: string, typed: string): boolean {
  if (received === typed) return true
  const [signs, letters] = [[...received], [...typed]]
  // Removes what both words begin and end with. Of "****," and "Damn," this leaves "****" and "Damn".
  while (signs.length && signs[0] === letters[0]) [signs, letters].forEach(word => word.shift())
  while (signs.length && signs.at(-1) === letters.at(-1)) [signs, letters].forEach(word => word.pop())
  return signs.at(-1)! in replaced && !!replaced[signs[0]!]?.test(letters.join(''))
}

function matchesSentText(received: string, sent: string): boolean {
  const [words, typed] = [readWords(received), readWords(sent)]
  const isStartOfTyped = (words: string[]) =>
    // "****" could be any word, so another word must be the same, unless the text has only one.
    (!received.includes('**') || typed.length === 1 || words.some((word, i) => word === typed[i])) &&
    words.every((word, i) => matchesTypedWord(word, typed[i]!))
  if (words.length === typed.length && isStartOfTyped(words)) return true
  if (received.length < SHORTEST_CUT || words.length > typed.length) return false
  // The server may have cut off the end of the text, even within a word.
  const end = words.pop()!.replace(/(?:\.{3}|…)$/, '')
  return typed[words.length]!.startsWith(end) && isStartOfTyped(words)
}

/**
 * Returns whether `message`, one of the member's messages on the server, is the one that was sent from this device. The
 * server may have changed its text. Returns false in case of doubt.
 */
export function isCopyOf(message: Record<string, any>, { text, sticker, photos }: Outgoing): boolean {
  const kind = message.sType || message.type
  const html = readText(message.sMessage ?? message.sText)
  if (photos) {
    const ids = readList(tryParseJson(readText(message.data))).map(({ id }) => id)
    return kind === 'file' && String(ids) === String(photos.map(({ file }) => file?.id))
  }
  if (sticker) return kind === 'sticker' && html.includes(sticker.name)
  const received = html
    .replace(/<img\b[^>]*>/gi, PICTURE)
    .replace(/<a\b[^<>]*\bhref="(https?:[^"<]*)"[^<]*<\/a>/gi, '$1')
  return !['sticker', 'file'].includes(kind) && matchesSentText(received, escapeHTML(text))
}
