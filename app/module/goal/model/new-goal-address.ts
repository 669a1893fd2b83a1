import type { Reply } from '@/global/request/reply'

/**
 * The address at which a new goal offers to be shared. If the site hasn't told which one it is, the member finds it
 * among the others.
 */
export const toNewGoal = ({ goal_id }: Reply): string => (goal_id ? `#/app/goal/${goal_id}/1` : '#/app/goal/my-goals')
