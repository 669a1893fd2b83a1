import { readText, type Text } from '@/global/request/values'
import { type English, t } from '@/global/language/language'
import { toTitleCase } from '@/global/text/markup'

/** The site's names for the state of an item, each with the text to show and with what it means for the owner. */
const states: Record<string, [says: English, means: Meaning]> = {
  published: ['Published', 'good'],
  approved: ['Approved', 'good'],
  open: ['Open', 'good'],
  claimed: ['Claimed', 'good'],
  passed: ['Passed', 'good'],
  draft: ['Draft', 'waits'],
  pending: ['Pending', 'waits'],
  approving: ['Approving', 'waits'],
  unclaimed: ['Unclaimed', 'waits'],
  closed: ['Closed', 'over'],
  ended: ['Ended', 'over'],
  expired: ['Expired', 'over'],
  denied: ['Denied', 'bad'],
  rejected: ['Rejected', 'bad'],
}
export type Meaning = 'good' | 'waits' | 'over' | 'bad'

/** Returns the text and the meaning of a state. If the app doesn't know it, the text is the site's own name for it. */
export function describeState(state: Text): { text: string; means: Meaning } {
  const known = states[readText(state).toLowerCase()]
  if (!known) return { text: toTitleCase(state), means: 'over' }
  const [says, means] = known
  return { text: t(says), means }
}
