import type { Component } from 'vue'
import type { English } from '@/global/language/language'
import { gather } from '@/global/screens'
import type { Fields, Link, Post, Thing } from './post/post'

/** What fills a placeholder of a sentence: the poster's name, a number, a thing that the post names, or a link. */
export type Filler = 'poster' | 'count' | Thing | ((post: Post) => Link)

/** A text with placeholders, such as "%s joined the group %s", and what fills them, in this order. */
export type Sentence = [text: English, ...fillers: Filler[]]

export interface Headline {
  /** The types of posts that have this headline. */
  types: string[]
  says: Sentence
  /** The sentence to use when more than one thing was added. */
  several?: Sentence
  /** The sentence is used only when this returns true. Otherwise the headline is just the poster's name. */
  when?: (post: Post, path: string) => boolean
  /** The item's name and address, if they aren't those that the site sends. */
  item?: { title?: English; url?: (post: Post) => string | undefined }
  /** Hides the post's own text, or shows it as plain text beside an icon. */
  content?: 'hidden' | { icon: string }
  /** Lists show the post without poster, headline and menu. */
  isBare?: true
}

/**
 * How an attachment is drawn. Title and text are shown unless a field says otherwise, everything else only if its field
 * is set.
 */
export interface Card {
  /** The types of attachments that have this card. If a post has several, the type of the first one counts. */
  types: string[]
  url?: (attachment: Fields) => string | undefined
  isUntitled?: true
  /** The name of the field with the picture's address. */
  picture?: string
  /** The picture has a play button. */
  isVideo?: true
  /** The line below the title: the name of the field that has it, or a function that makes it from several fields. */
  note?: string | ((attachment: Fields) => string)
  /** The icon before the title, for attachments without a picture. */
  icon?: string
  /** The text is shown without its formatting. */
  isPlain?: true
  /** The text is cut off after this number of characters. */
  limit?: number
  /** Each attachment has a card, not just the first one. */
  isEach?: true
  /** Draws the attachments instead of this card. Its prop `post` is the post. */
  component?: Component
}

/** How the feed shows the posts that are about things of a package. */
export interface FeedTables {
  headlines?: Headline[]
  cards?: Card[]
}

declare module '@/global/screens' {
  interface Package {
    /** Loads the package's `FeedTables`. Called when the first post is shown. */
    feed?: () => Promise<{ default: FeedTables }>
  }
}

/**
 * Returns a map in which each row is found by any of its types. If two rows have the same type, the later one counts.
 */
export const mapByType = <Row extends { types: string[] }>(rows: Row[]) =>
  new Map(rows.flatMap(row => row.types.map(type => [type, row] as const)))

/**
 * Returns undefined until the tables of all packages are loaded. Placeholders are shown in place of posts until then.
 */
export const getTables = gather(
  ({ feed }) => feed,
  files => ({
    headlines: mapByType(files.flatMap(({ headlines = [] }) => headlines)),
    cards: mapByType(files.flatMap(({ cards = [] }) => cards)),
  }),
)
