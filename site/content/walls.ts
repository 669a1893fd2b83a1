import type { Site } from '../site.ts'
import { businessesOf } from './businesses.ts'
import { eventsOf } from './events.ts'
import { groupsOf } from './groups.ts'
import { companiesOf } from './jobs.ts'
import { listingsOf } from './listings.ts'
import { toPerson } from './members.ts'

const others: Record<string, (site: Site) => { id: number; title: string }[]> = {
  event: eventsOf,
  group: groupsOf,
  vtbusinesspages_business: businessesOf,
  vtjobposting_company: companiesOf,
  vtlistings_listing: listingsOf,
}

/** Returns a short record of the member, group, event or other item in whose feed a post appears. */
export function findWallOwner(site: Site, type: unknown, id: unknown) {
  const member = type === 'user' && site.member(id)
  if (member) return toPerson(member)
  const thing = others[String(type)]?.(site).find(thing => thing.id === Number(id))
  return thing && { id: thing.id, type: String(type), title: thing.title }
}
