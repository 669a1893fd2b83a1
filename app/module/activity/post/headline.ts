import { readInteger } from '@/global/request/values'
import { translateParts, t } from '@/global/language/language'
import { plainText } from '@/global/text/markup'
import type { Link, Post } from './post'
import { type Filler, getTables, type Headline } from '../feed-tables'

/** A piece of a headline, to be drawn as text. */
export interface Part {
  text: string
  url?: string
}

export const findHeadline = (post: Post): Headline | undefined => getTables()?.headlines.get(post.getActionType())

/** What the post says above its text. `path` is the address of the screen that draws it: a wall isn't named on itself. */
export function readHeadline(post: Post, path: string): Part[] {
  const headline = findHeadline(post)
  const isSaid = headline && (headline.when?.(post, path) ?? true)
  const isSeveral = readInteger(post.getParam().count) > 1
  const [text, ...fillers] = isSaid ? (isSeveral && headline.several) || headline.says : (['%s', 'poster'] as const)
  const links = fillers.map(filler => fill(filler, post, headline))
  return translateParts(text, links).map(part =>
    typeof part === 'string' ? { text: part } : { text: plainText(part.title), url: part.url },
  )
}

function fill(filler: Filler, post: Post, headline?: Headline): Link {
  if (typeof filler === 'function') return filler(post)
  if (filler === 'poster') return post.getPosterLink()
  if (filler === 'count') return { title: post.getCount() }
  const link = post.getLink(filler)
  if (filler !== 'item') return link
  const { title, url } = headline?.item ?? {}
  return { title: title ? t(title) : link.title, url: url?.(post) ?? link.url }
}
