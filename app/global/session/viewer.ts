import { reactive } from 'vue'
import { firstText, isSameId } from '@/global/request/values'
import { storage } from '@/global/device/storage'
import { plainText } from '@/global/text/markup'

/** The signed-in member, as the server describes them in its response to the sign-in. */
export interface Viewer {
  iUserId?: number | string
  sTitle?: string
  sFullName?: string
  imgIcon?: string
  sProfilePhotoUrl?: string
  /** Whether the member takes part in a team goal. */
  bTeamGoal?: boolean | number | string
  [field: string]: any
}

const KEY = 'viewer'
const viewer = reactive(storage.getRecord<Viewer>(KEY) ?? {})

function storeViewer(record: Viewer) {
  // The object is updated and not replaced, so that whoever holds it sees the change.
  for (const field in viewer) if (!(field in record)) delete viewer[field]
  Object.assign(viewer, record)
  storage.setRecord(KEY, record)
}

function get(): Viewer
function get(field: string): any
function get(field?: string) {
  return field ? viewer[field] : viewer
}

/** The record of the signed-in member. It's reactive, so screens follow its changes. */
export const $viewer = {
  get,
  /** For texts that address the member by name. */
  firstName: (): string => plainText(firstText(get('profile')?.first_name, get('sTitle'))),
  isKnown: (): boolean => !!get('iUserId'),
  /** Whether this is the id of the signed-in member, for example to write "You" in place of a name. */
  is: (id: unknown): boolean => !!get('iUserId') && isSameId(id, get('iUserId')),
  set: (record?: Viewer): void => storeViewer({ ...record }),
  reset: (): void => storeViewer({}),
  update: (fields: Viewer): void => storeViewer({ ...get(), ...fields }),
}
