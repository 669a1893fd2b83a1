import { isNew } from '../../content/per-site.ts'
import { talkOf } from '../../content/talk.ts'
import { documents, teamRoadMaps } from '../../content/team-road-maps.ts'
import { teamsOf } from '../../content/teams.ts'
import { type Call, requireItem, type SitePart } from '../../site.ts'

/** Returns a road map with the same sections as the given one, but without their content. */
const createEmptyRoadMap = (sample: object) =>
  Object.fromEntries(
    Object.entries(sample).map(([section, content]) => [section, Array.isArray(content) ? [] : { description: '' }]),
  )

const teamRoadMap: SitePart = site => {
  const withTeam = requireItem(({ iTeamId }) => teamsOf(site).find(({ id }) => id === Number(iTeamId)))
  const getCheckpoints = ({ me }: Call) =>
    talkOf(site)
      .threads.filter(({ type }) => type === 'goal_series')
      .map(({ id: serieId, title, messages, seen }, i) => ({
        serieId,
        subject: title,
        title,
        read: (messages.at(-1)?.id ?? 0) <= (seen.get(me.iUserId) ?? 0),
        type: i ? 'team' : 'goal',
      }))

  return {
    requests: {
      'goal/getRoadmap': withTeam(({ id, iCategory, roadMap }, call) => {
        const sample = teamRoadMaps[iCategory === 1 ? 'business' : 'sports']
        return isNew(id)
          ? { ...createEmptyRoadMap(sample), ...roadMap, checkpoint: [] }
          : { ...sample, checkpoint: getCheckpoints(call) }
      }),
      'goal/getDocument': requireItem(({ iId }) => documents.find(({ id }) => id === Number(iId)))(
        document => document,
      ),
    },
  }
}

export default teamRoadMap
