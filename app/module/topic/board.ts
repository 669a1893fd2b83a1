import type { Query } from '@/global/base/list/paging'
import { readText } from '@/global/request/values'
import type { English } from '@/global/language/language'
import type { Screen } from '@/global/screens'
import type { ItemTab } from '@/global/ui/page/item-tab.vue'

/**
 * What differs between the discussion boards of groups, business pages, listings and forums. They all share the screens
 * in this folder.
 */
export interface TopicBoard {
  apiPrefix: string
  /** The name of the field with the id of the group, forum and so on. */
  parentField: string
  /** What the types of its topics and posts begin with, for example "group" for "group_topic". */
  typePrefix: string
  /** Requests whose names differ from board to board. */
  requests: { topics: string; newTopic: string; editPost: string; deletePost: string }
  /** The query for its topics. */
  query: Query
  noMoreText?: English
  /** The tab with the topics on the page of a group and so on. A forum has no tabs. */
  tab?: Pick<ItemTab, 'label' | 'heading'>
  screens: Record<BoardScreen, Address>
  forms: {
    /** The titles of two forms. */
    newTopic: English
    quote: English
    /** In the form for a reply, the quoted post stands above the text box, and not below it. */
    beginsWithQuote?: true
    /** What is sent for a ticked and an unticked box. */
    ticks: { on: unknown; off: unknown }
    /** What is sent as `iQuoteId` by a reply that quotes nothing. */
    noQuote?: null
    /** A post may have a photo. */
    hasPhoto?: true
    /** A new topic opens after it was created. */
    opensTopic?: true
  }
}

export type BoardScreen = 'topic' | 'newTopic' | 'reply' | 'quote' | 'editPost'
type Address = Pick<Screen, 'path' | 'alias' | 'permission'>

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
