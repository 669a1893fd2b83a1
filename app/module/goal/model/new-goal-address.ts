import type { Reply } from '@/global/request/reply'

/**
 * The address that opens a new goal and offers to share it. If the reply lacks the id of the goal, it's the address of all
 * goals.
 */
export const getNewGoalAddress = ({ goal_id }: Reply): string =>
  goal_id ? `#/app/goal/${goal_id}/1` : '#/app/goal/my-goals'
