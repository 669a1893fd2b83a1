import type { FeedTables } from '@/module/activity/feed-tables'
import ResumeAttachment from './resume-attachment.vue'

export default {
  headlines: [{ types: ['vtresume_resume_create'], says: ['%1$s created the resume %2$s', 'poster', 'item'] }],
  cards: [{ types: ['vtresume_resume'], component: ResumeAttachment }],
} satisfies FeedTables
