import { readList, readText } from '@/global/request/values'
import { tryParseJson } from '@/global/request/reply'
import { escapeHTML, plainLines } from '@/global/text/markup'
import type { Outgoing } from './outgoing'

/** Takes the place of each picture in a text, so that the text can be compared. Nobody types this sign. */
const PICTURE = '\u{fffc}'

/**
 * Some servers replace what the member has typed: emoticons and emojis by a picture, emojis by "?", rude words by "****".
 * For each of these signs, this has a pattern for the first character that the member must have typed in its place.
 */
const typedStarts: Record<string, RegExp> = {
  [PICTURE]: /^[^\p{L}\p{N}.,!?]/u,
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
  // What is left must begin and end with what a server puts in place of others, and must fit what was typed there.
  const [firstSign = ''] = signs
  const endsWithReplacement = !!typedStarts[signs.at(-1) ?? '']
  return endsWithReplacement && !!typedStarts[firstSign]?.test(letters.join(''))
}

function matchesSentText(receivedText: string, sentText: string): boolean {
  const received = readWords(receivedText)
  const sent = readWords(sentText)
  const isStartOfSent = (words: string[]) => {
    if (!words.every((word, i) => matchesTypedWord(word, sent[i]!))) return false
    // "****" could be any word, so another word must be the same, unless the text has only one.
    return !receivedText.includes('**') || sent.length === 1 || words.some((word, i) => word === sent[i])
  }
  if (received.length === sent.length && isStartOfSent(received)) return true
  const mayBeCut = receivedText.length >= SHORTEST_CUT && received.length <= sent.length
  if (!mayBeCut) return false
  // The server may have cut off the text within a word.
  const wholeWords = received.slice(0, -1)
  const startOfNext = received.at(-1)!.replace(/(?:\.{3}|…)$/, '')
  return sent[wholeWords.length]!.startsWith(startOfNext) && isStartOfSent(wholeWords)
}

/**
 * Returns whether `message`, one of the member's messages on the server, is the one that was sent from this device. The
 * server may have changed its text. Returns false in case of doubt.
 */
export function isCopyOf(message: Record<string, any>, { text, sticker, photos }: Outgoing): boolean {
  const kind = message.sType || message.type
  const html = readText(message.sMessage ?? message.sText)
  if (photos) {
    const receivedIds = readList(tryParseJson(readText(message.data))).map(({ id }) => id)
    const sentIds = photos.map(({ file }) => file?.id)
    return kind === 'file' && receivedIds.join() === sentIds.join()
  }
  if (sticker) return kind === 'sticker' && html.includes(sticker.name)
  if (['sticker', 'file'].includes(kind)) return false
  // Servers turn emoticons into pictures, and addresses into links.
  const receivedText = html
    .replace(/<img\b[^>]*>/gi, PICTURE)
    .replace(/<a\b[^<>]*\bhref="(https?:[^"<]*)"[^<]*<\/a>/gi, '$1')
  return matchesSentText(receivedText, escapeHTML(text))
}

/**
 * Returns the sent message of which `message` is a copy. If there are several, one with exactly this text comes first, because
 * "?" may also be what the server has made of an emoji. If the same text was sent twice, returns the later one: the search for
 * the earlier one goes back further, so it can still find another copy.
 */
export function findOriginal(message: Record<string, any>, allSent: Outgoing[]): Outgoing | undefined {
  const received = plainLines(message.sMessage ?? message.sText)
  const candidates = allSent.filter(sent => isCopyOf(message, sent))
  return candidates.findLast(({ text }) => text === received) ?? candidates.at(-1)
}
