import type { Card } from '@/module/activity/feed-tables'

/** The card that shows a link attached to a message. */
export default [{ types: ['core_link'], url: link => link.sLink_Url, picture: 'sUrl' }] satisfies Card[]
