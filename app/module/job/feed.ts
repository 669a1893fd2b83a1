import { toAddress } from '@/global/navigation/address'
import type { FeedTables } from '@/module/activity/feed-tables'

export default {
  headlines: [
    { types: ['vtjobposting_company_create'], says: ['%s added a new company', 'poster'] },
    { types: ['vtjobposting_job_create'], says: ['%s added a new job', 'poster'] },
  ],
  cards: [
    {
      types: ['vtjobposting_company'],
      url: ({ sModelType, iCompanyId }) => toAddress(sModelType, iCompanyId),
      isPlain: true,
    },
    { types: ['vtjobposting_job'], url: ({ sModelType, iJobId }) => toAddress(sModelType, iJobId), isPlain: true },
  ],
} satisfies FeedTables
