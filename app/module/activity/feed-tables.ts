import type { Component } from 'vue'
import type { English } from '@/global/language/language'
import { gather } from '@/global/screens'
import type { Fields, Link, Post, Thing } from './post/post'

/** What stands in a place of a sentence. */
export type Filler = 'poster' | 'count' | Thing | ((post: Post) => Link)

/** A text with places, "%s joined the group %s", and what fills them in order. */
export type Sentence = [text: English, ...fillers: Filler[]]

export interface Headline {
  /** Types of posts: the site may have several for the same. */
  types: string[]
  says: Sentence
  /** The sentence to use when more than one thing was added. */
  several?: Sentence
  /** If it answers false, only the poster's name is shown. `path` is where the post is drawn. */
  when?: (post: Post, path: string) => boolean
  /** What the item is called, and where it leads, in place of what the site says. */
  item?: { title?: English; url?: (post: Post) => string | undefined }
  /** The post's own text isn't shown, or is no markup and stands beside an icon. */
  content?: 'hidden' | { icon: string }
  /** Lists show the post without poster, headline and menu. */
  isBare?: true
}

/**
 * How an attachment is drawn. Title and text are shown unless a field says otherwise, everything else only if its field
 * is set.
 */
export interface Card {
  /** Types of attachments. The type of a post's first attachment decides for all. */
  types: string[]
  url?: (attachment: Fields) => string | undefined
  /** The title isn't shown. */
  isUntitled?: true
  /** The name of the attachment's field. */
  picture?: string
  /** The picture has a play button. */
  isVideo?: true
  /** The name of a field, or a function that makes a line of several. */
  note?: string | ((attachment: Fields) => string)
  /** Before the title, for what has no picture. */
  icon?: string
  /** Just the words of the text are shown. */
  isPlain?: true
  /** The text is cut behind so many characters. */
  limit?: number
  /** One card for each attachment, not just for the first. */
  isEach?: true
  /** Draws the attachments in place of all that; it gets the post. */
  component?: Component
}

/** What a package's posts say and show. */
export interface FeedTables {
  headlines?: Headline[]
  cards?: Card[]
}

declare module '@/global/screens' {
  interface Package {
    /** The file with what its posts say and show in the feed. It loads with the first one. */
    feed?: () => Promise<{ default: FeedTables }>
  }
}

/** If two rows have the same type, the later one counts. */
export const byType = <Row extends { types: string[] }>(rows: Row[]) =>
  new Map(rows.flatMap(row => row.types.map(type => [type, row] as const)))

/** Undefined until the tables of all packages are loaded: posts wait for them. */
export const getTables = gather(
  ({ feed }) => feed,
  files => ({
    headlines: byType(files.flatMap(({ headlines = [] }) => headlines)),
    cards: byType(files.flatMap(({ cards = [] }) => cards)),
  }),
)
