import type { Query } from '@/global/base/list/paging'
import { readText } from '@/global/request/values'
import type { English } from '@/global/language/language'
import type { Screen } from '@/global/screens'
import type { ItemTab } from '@/global/ui/page/item-tab.vue'

/** What the discussion board of a group, a business page, a listing or a forum differs in from the others. */
export interface TopicBoard {
  apiPrefix: string
  /** The field with the id of what the topics belong to. */
  parent: string
  /** The types of its topics and posts begin with it. */
  type: string
  /** Requests whose names differ from board to board. */
  requests: { topics: string; newTopic: English; editPost: string; deletePost: string }
  /** The query for its topics. */
  query: Query
  noMoreText?: English
  /** The topics' tab on the page of what they belong to. */
  tab?: Pick<ItemTab, 'label' | 'heading'>
  screens: Record<BoardScreen, Address> & {
    /** A second address of the same topics, which the site also uses. */
    otherTopic?: Address
  }
  forms: {
    newTopic: English
    quote: English
    /** What is quoted stands above the answer. */
    beginsWithQuote?: true
    /** What is sent for a ticked and an unticked box. */
    ticks: { on: unknown; off: unknown }
    /** What is sent as `iQuoteId` by a reply that quotes nothing. */
    noQuote?: null
    /** A post may have a photo. */
    hasPhoto?: true
    /** A new topic opens once it's there. */
    opensTopic?: true
  }
}

export type BoardScreen = 'topic' | 'newTopic' | 'reply' | 'quote' | 'editPost'
type Address = Pick<Screen, 'path' | 'permission'>

/** The ids in the addresses of a board's screens. */
export interface BoardIds {
  iParentId?: unknown
  iTopicId?: unknown
  iPostId?: unknown
}

export const fillPath = (path: string, ids: BoardIds): string =>
  path.replace(/:(\w+)/g, (_, name) => encodeURIComponent(readText(ids[name as keyof BoardIds])))

export const toBoardAddress = ({ screens }: TopicBoard, screen: BoardScreen, ids: BoardIds): string =>
  '#/app' + fillPath(screens[screen].path, ids)
