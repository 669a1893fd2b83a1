import { $history } from '@/global/navigation/router'

/** The paths at which a goal can be open: the usual one, that of a new goal, and the one for success partners. */
export const getGoalPaths = (iGoalId: string): [string, ...string[]] => [
  `/app/goal/${iGoalId}`,
  `/app/goal/${iGoalId}/1`,
  `/app/goal-partner/${iGoalId}`,
]

/**
 * Returns the path that leads from a form back to its goal. That is the one from which the form was opened, because only
 * there the goal's screen is still as the member has left it.
 */
export function findGoalPath(iGoalId: string): string {
  const paths = getGoalPaths(iGoalId)
  const previousPath = $history.getPrev().path
  return paths.includes(previousPath) ? previousPath : paths[0]
}
