import { readText, type Text } from '@/global/request/values'
import { type English, t } from '@/global/language/language'
import { toTitleCase } from '@/global/text/markup'

/** What the states that the site has for things are called, and what each means for the owner. */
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

/** A state that the app doesn't know is called as the site calls it. */
export function readState(state: Text): { text: string; means: Meaning } {
  const known = states[readText(state).toLowerCase()]
  return known ? { text: t(known[0]), means: known[1] } : { text: toTitleCase(state), means: 'over' }
}
