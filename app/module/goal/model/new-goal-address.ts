import type { Reply } from '@/global/request/reply'

/** This address opens the new goal and offers to share it. If the reply lacks the goal's id, it opens all goals. */
export const getNewGoalAddress = ({ goal_id }: Reply): string =>
  goal_id ? `#/app/goal/${goal_id}/1` : '#/app/goal/my-goals'
