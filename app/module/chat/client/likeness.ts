import { readList, readText } from '@/global/request/values'
import { parseJson } from '@/global/request/reply'
import { escapeHTML, plainLines } from '@/global/text/markup'
import type { Outgoing } from './outgoing'

const PICTURE = '\u{1f642}'

/**
 * Servers replace some characters and words: emoticons by a picture, emojis by "?", rude words by "****". Each pattern here
 * matches the start of a text that may have been replaced by the sign.
 */
const changed: Record<string, RegExp> = {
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

function isSameText(received: string, sent: string): boolean {
  const [words, typed] = [readWords(received), readWords(sent)]
  // Tries each sign of a word, because the member may have typed the first one: "Yes?👍" becomes "Yes??".
  const isChanged = (word: string, i: number) =>
    [...word.matchAll(/[\u{1f642}?*]/gu)].some(
      ({ 0: sign, index }) => typed[i]!.startsWith(word.slice(0, index)) && changed[sign]!.test(typed[i]!.slice(index)),
    )
  const isTyped = (word: string, i: number) => word === typed[i]
  const areSame = (words: string[]) =>
    // "****" could be any word, so at least one other word must be the same, if there are others.
    (!received.includes('**') || typed.length === 1 || words.some(isTyped)) &&
    words.every((word, i) => isTyped(word, i) || isChanged(word, i))
  if (words.length === typed.length && areSame(words)) return true
  if (received.length < SHORTEST_CUT || words.length > typed.length) return false
  // The server may have cut off the end of the text, also within a word.
  const end = words.pop()!.replace(/(?:\.{3}|…)$/, '')
  return typed[words.length]!.startsWith(end) && areSame(words)
}

/**
 * Returns whether `message`, one of the member's messages on the server, is the one that was sent from this device. The
 * server may have changed its text. Returns false in case of doubt.
 */
export function isSame({ text, sticker, photos }: Outgoing, message: Record<string, any>): boolean {
  const kind = message.sType || message.type
  const html = readText(message.sMessage ?? message.sText)
  if (photos) {
    const ids = readList(parseJson(readText(message.data))).map(({ id }) => id)
    return kind === 'file' && String(ids) === String(photos.map(({ file }) => file?.id))
  }
  if (sticker) return kind === 'sticker' && html.includes(sticker.name)
  const typed = html.replace(/<img\b[^>]*>/gi, PICTURE).replace(/<a\b[^<>]*\bhref="(https?:[^"<]*)"[^<]*<\/a>/gi, '$1')
  return !['sticker', 'file'].includes(kind) && isSameText(typed, escapeHTML(text))
}
