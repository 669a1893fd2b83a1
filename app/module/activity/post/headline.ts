import { readInteger } from '@/global/request/values'
import { translateParts, t } from '@/global/language/language'
import { plainText } from '@/global/text/markup'
import type { Link, Post } from './post'
import { type Filler, getTables, type Headline, type Sentence } from '../feed-tables'

/** A part of a headline: plain text, or a link if it has an address. */
export interface Part {
  text: string
  url?: string
}

export const findHeadline = (post: Post): Headline | undefined => getTables()?.headlines.get(post.getActionType())

/**
 * Returns the line above the text of a post, such as "Ann joined the group Owls". `path` is the address of the current
 * screen. On a member's wall, the line doesn't repeat whose wall it is.
 */
export function getHeadlineParts(post: Post, path: string): Part[] {
  const headline = findHeadline(post)
  const [text, ...fillers] = chooseSentence(post, path, headline)
  const links = fillers.map(filler => toLink(filler, post, headline))
  const textsAndLinks = translateParts(text, links)
  return textsAndLinks.map(part =>
    typeof part === 'string' ? { text: part } : { text: plainText(part.title), url: part.url },
  )
}

function chooseSentence(post: Post, path: string, headline?: Headline): Sentence {
  const isSuitable = headline && (headline.when?.(post, path) ?? true)
  if (!isSuitable) return ['%s', 'poster']
  const isSeveral = readInteger(post.getParam().count) > 1
  return (isSeveral && headline.several) || headline.says
}

function toLink(filler: Filler, post: Post, headline?: Headline): Link {
  if (typeof filler === 'function') return filler(post)
  if (filler === 'poster') return post.getPosterLink()
  if (filler === 'count') return { title: post.getCount() }
  const link = post.getLink(filler)
  if (filler !== 'item') return link
  const { title, url } = headline?.item ?? {}
  return { title: title ? t(title) : link.title, url: url?.(post) ?? link.url }
}
