import { isSet } from '@/global/request/values'
import { $viewer } from '@/global/session/viewer'

/**
 * For every request that makes a team. From then on the footer offers the discussions of teams.
 *
 *     await this.send('goal/addTeamGoal', data, { whenDone: rememberHasTeam })
 */
export function rememberHasTeam(): void {
  if (!isSet($viewer.get('bTeamGoal'))) $viewer.update({ bTeamGoal: true })
}
