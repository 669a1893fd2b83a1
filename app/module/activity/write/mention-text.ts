import type { Id } from '@/global/request/values'
import { removeAccents } from '@/global/text/accents'

/** A member or a group that is mentioned in a text. */
export interface Mention {
  type: string
  id: Id
  title: string
}

/** A text and the mentions in it. `at` is the position where the mentioned name begins. */
export interface MentionText {
  text: string
  mentions: (Mention & { at: number })[]
}

export const toMentionText = (text = ''): MentionText => ({ text, mentions: [] })

/**
 * Replaces the text from `start` to `end` with another text, or with a mention. If this changes another mention, that
 * becomes plain text.
 */
export function replaceText(
  { text, mentions }: MentionText,
  start: number,
  end: number,
  newText: string,
  mention?: Mention,
): MentionText {
  const mentionsBefore = mentions.filter(({ at, title }) => at + title.length <= start)
  const mentionsAfter = mentions.filter(({ at }) => at >= end)
  const shift = newText.length - (end - start)
  return {
    text: text.slice(0, start) + newText + text.slice(end),
    mentions: [
      ...mentionsBefore,
      ...(mention ? [{ ...mention, at: start }] : []),
      ...mentionsAfter.map(other => ({ ...other, at: other.at + shift })),
    ],
  }
}

/**
 * Updates the mentions after an input in the text box, such as a key or an undo. `text` is the new text. The position
 * of the `caret` tells which part of it was changed.
 */
export function applyInput(written: MentionText, text: string, caret: number): MentionText {
  const oldText = written.text
  const shorterLength = Math.min(oldText.length, text.length)
  // How many letters both texts have in common at their start and at their end.
  let commonStart = 0
  while (commonStart < shorterLength && oldText[commonStart] === text[commonStart]) commonStart++
  let commonEnd = 0
  while (commonEnd < shorterLength && oldText.at(-1 - commonEnd) === text.at(-1 - commonEnd)) commonEnd++
  // If an "a" is typed into "aaa", both texts begin with "aaa", and end with it. Only the caret tells which "a" is new: the
  // letters after the caret are old ones.
  const isAmbiguous = commonStart + commonEnd > shorterLength
  if (isAmbiguous) {
    // `commonStart` can only become shorter, so `commonEnd` must cover the rest.
    const leastEnd = shorterLength - commonStart
    const lettersAfterCaret = text.length - caret
    commonEnd = Math.min(commonEnd, Math.max(lettersAfterCaret, leastEnd))
    commonStart = shorterLength - commonEnd
  }
  const newPart = text.slice(commonStart, text.length - commonEnd)
  return replaceText(written, commonStart, oldText.length - commonEnd, newPart)
}

/**
 * Returns the name after the last "@" of a text: one or two words, and the space that keyboards add to a suggested word.
 * After a Latin letter or a digit, the "@" belongs to an e-mail address. Japanese and Thai have no spaces before it.
 */
export const findTypedName = (textBeforeCaret: string): string | undefined =>
  /(?:^|[^\p{Script=Latin}\d])[@＠]([^\s@＠]*(?:[ \u3000][^\s@＠]+)?[ \u3000]?)$/u.exec(textBeforeCaret)?.[1]

/**
 * Returns the part of a text with which a name goes on: "rco" for the name "Marco" and the text "rco, thank you". The caret
 * is in the middle of a name after the member has corrected it there.
 */
export function findRestOfName(textAfterCaret: string, name: string): string {
  const simplify = (text: string) => removeAccents(text).toLowerCase() + ' '
  for (let end = Math.min(textAfterCaret.length, name.length); end > 0; end--) {
    const rest = textAfterCaret.slice(0, end)
    const isWholeWord = !/^[\p{L}\p{M}]/u.test(textAfterCaret.slice(end))
    const isInName = simplify(name).includes(simplify(rest))
    // The name "Ana de Sousa" mustn't take the "de" from "de ontem".
    const endsWithParticle = /\s\S{1,3}$/.test(rest) && !simplify(name).endsWith(simplify(rest))
    if (isWholeWord && isInName && !endsWithParticle) return rest
  }
  return ''
}

/** Splits a text into its mentions and the texts between them. */
export function splitAtMentions({ text, mentions }: MentionText): (string | Mention)[] {
  let end = 0
  const parts = mentions.flatMap(mention => {
    const textBefore = text.slice(end, mention.at)
    end = mention.at + mention.title.length
    return [textBefore, mention]
  })
  return [...parts, text.slice(end)].filter(part => part !== '')
}

/** Returns the text in the site's format, with mentions such as "[x=user@2]Ana[/x]". */
export const toTextWithTokens = (written: MentionText): string =>
  splitAtMentions(written)
    .map(part => (typeof part === 'string' ? part : `[x=${part.type}@${part.id}]${part.title}[/x]`))
    .join('')
