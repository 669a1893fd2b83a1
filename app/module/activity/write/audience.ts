import { type Id, readList, type Text } from '@/global/request/values'
import type { English } from '@/global/language/language'

/** People who can see a post: a list of friends, a network, one friend … */
export interface Audience {
  type: string
  id: Id
  label: Text
  photo?: string
}

/** The kinds of audiences. Each has its own field in the request, because different kinds may have the same ids. */
const kinds = {
  general: { field: 'SPRI_GE', heading: 'General' },
  friendlist: { field: 'SPRI_FL', heading: 'Friend Lists' },
  network: { field: 'SPRI_NE', heading: 'Networks' },
  group: { field: 'SPRI_GR', heading: 'Groups' },
  user: { field: 'SPRI_FR', heading: 'Friends' },
} as const
type Kind = keyof typeof kinds

const isKnown = ({ type }: Audience) => Object.hasOwn(kinds, type)
export const getAudienceHeading = (type: string): English => kinds[type as Kind].heading
export const getAudienceKey = ({ type, id }: Audience): string => `${type} ${id}`

/**
 * Returns the audiences of a reply, without those of unknown kinds. The member must not be able to choose these: the
 * request has no field for them, so the post might be sent without an audience, and everybody could see it.
 */
export const readKnownAudiences = (list: unknown): Audience[] => readList<Audience>(list).filter(isKnown)

/** Returns the request's fields for the chosen audiences. If none is chosen, everybody can see the post. */
export const getAudienceFields = (chosen: Audience[]): Record<string, Id[]> =>
  Object.fromEntries(
    Object.entries(kinds).map(([kind, { field }]) => [
      field,
      chosen.filter(({ type }) => type === kind).map(({ id }) => id),
    ]),
  )
