import { isSet } from '@/global/request/values'
import { $viewer } from '@/global/session/viewer'

/**
 * Remembers that the member has a team, so that the footer offers the discussions of teams. Every request that creates a
 * team needs this:
 *
 *     await this.send('goal/addTeamGoal', data, { onSuccess: rememberHasTeam })
 */
export function rememberHasTeam(): void {
  if (!isSet($viewer.get('bTeamGoal'))) $viewer.update({ bTeamGoal: true })
}
