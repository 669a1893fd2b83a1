import type { Id } from '@/global/request/values'

/** A member, a group or whatever else a text names. */
export interface Mention {
  type: string
  id: Id
  title: string
}

/** A text as it stands in its box. `at` says where a name begins. */
export interface Written {
  text: string
  mentions: (Mention & { at: number })[]
}

export const toWritten = (text = ''): Written => ({ text, mentions: [] })

/**
 * Puts a text, or somebody's name, in the place of what stands from `start` to `end`. A name that is changed by it becomes
 * plain text.
 */
export function replace(
  { text, mentions }: Written,
  start: number,
  end: number,
  by: string,
  mention?: Mention,
): Written {
  const before = mentions.filter(({ at, title }) => at + title.length <= start)
  const after = mentions.filter(({ at }) => at >= end)
  const shift = start + by.length - end
  return {
    text: text.slice(0, start) + by + text.slice(end),
    mentions: [
      ...before,
      ...(mention ? [{ ...mention, at: start }] : []),
      ...after.map(other => ({ ...other, at: other.at + shift })),
    ],
  }
}

/** Takes over what the box holds after a key, a correction or an undo; the caret tells where that was. */
export function retype(written: Written, text: string, caret: number): Written {
  const { text: last } = written
  const shorter = Math.min(last.length, text.length)
  let same = 0
  while (same < shorter && last[same] === text[same]) same++
  let rest = 0
  while (rest < shorter && last.at(-1 - rest) === text.at(-1 - rest)) rest++
  // Which of two equal letters was typed or taken out, only the caret knows.
  rest = Math.min(rest, Math.max(text.length - caret, shorter - same))
  same = Math.min(same, shorter - rest)
  return replace(written, same, last.length - rest, text.slice(same, text.length - rest))
}

/** The texts between the names, and the names. */
export function split({ text, mentions }: Written): (string | Mention)[] {
  let end = 0
  const parts = mentions.flatMap(mention => {
    const before = text.slice(end, mention.at)
    end = mention.at + mention.title.length
    return [before, mention]
  })
  return [...parts, text.slice(end)].filter(part => part !== '')
}

/** The text in the form that the site wants. */
export const toTokens = (written: Written): string =>
  split(written)
    .map(part => (typeof part === 'string' ? part : `[x=${part.type}@${part.id}]${part.title}[/x]`))
    .join('')
