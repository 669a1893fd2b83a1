import { dayFromNow } from '../../content/days.ts'
import { forSampleMember, isNew } from '../../content/per-site.ts'
import type { SitePart } from '../../site.ts'

const sampleValues = [0.06, 0.13, 0.15, 0.24, 0.36, 0.41, 0.49, 0.56, 0.68]

const progress: SitePart = site => ({
  requests: {
    // Returns the progress of a team or, without `iTeamId`, that of the member.
    'goal/getProgressLog': ({ data }) => {
      const known = isNew(data.iTeamId) ? [] : forSampleMember(site, sampleValues)
      return {
        aData: known.map((value, i) => ({ date: dayFromNow(14 * (i - known.length) + 10), value })),
        aBaseLine: known.length
          ? [
              { date: dayFromNow(-127), value: 0.05 },
              { date: dayFromNow(26), value: 0.8 },
            ]
          : [],
        compare: known.length && 0.12,
      }
    },
  },
})

export default progress
