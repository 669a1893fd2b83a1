import type { Card } from '@/module/activity/feed-tables'

/** How a link that goes along with a message is drawn. */
export default [{ types: ['core_link'], url: link => link.sLink_Url, picture: 'sUrl' }] satisfies Card[]
