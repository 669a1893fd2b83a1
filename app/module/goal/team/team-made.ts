import { isSet } from '@/global/base/item/values'
import { $viewer } from '@/global/session/viewer'

/**
 * Whatever makes a team says so here: from then on the footer offers the discussions of one's teams.
 *
 *     await this.send('goal/addTeamGoal', data, { keep: noteTeam })
 */
export function noteTeam(): void {
  if (!isSet($viewer.get('bTeamGoal'))) $viewer.update({ bTeamGoal: true })
}
