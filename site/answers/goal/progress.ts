import { dayFromNow } from '../../content/days.ts'
import type { SitePart } from '../../site.ts'

const shares = [0.06, 0.13, 0.15, 0.24, 0.36, 0.41, 0.49, 0.56, 0.68]

const progress: SitePart = () => ({
  requests: {
    'goal/getProgressLog': () => ({
      aData: shares.map((value, i) => ({ date: dayFromNow(14 * (i - shares.length) + 10), value })),
      aBaseLine: [
        { date: dayFromNow(-127), value: 0.05 },
        { date: dayFromNow(26), value: 0.8 },
      ],
      compare: 0.12,
    }),
  },
})

export default progress
