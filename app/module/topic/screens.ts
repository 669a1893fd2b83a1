import type { Screen } from '@/global/screens'
import { type TopicBoard, type BoardIds, type BoardScreen, fillPath } from './board'

const reply = { component: () => import('./write/add-reply'), history: false } as const

const kinds: Record<BoardScreen, Pick<Screen, 'component' | 'history'>> = {
  topic: { component: () => import('./topic-page.vue') },
  newTopic: { component: () => import('./write/add-topic'), history: false },
  reply,
  quote: reply,
  editPost: { component: () => import('./write/edit-post'), history: false },
}

/**
 * The screens of a board: a topic with its posts, and the forms that write them. The package of the board's parent, for
 * example `group`, adds them to its own. `sample` has ids that exist in the stand-in for the site.
 *
 *     screens: [
 *       ...getBoardScreens(groupBoard, { iParentId: 42, iTopicId: 42004, iPostId: 42004005 }),
 *
 * The list of topics isn't among them. It's a tab on the parent's page:
 *
 *     const tabs = computed((): ItemTab[] => [
 *       …
 *       getTopicsTab(groupBoard, item, `#/app/group_topics/${id}`),
 */
export const getBoardScreens = (board: TopicBoard, sample: BoardIds): Screen[] =>
  Object.entries(board.screens).map(([kind, screen]) => ({
    ...screen,
    ...kinds[kind as BoardScreen],
    sample: fillPath(screen.path, sample),
    props: { board },
  }))
