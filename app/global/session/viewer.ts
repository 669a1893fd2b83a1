import { reactive } from 'vue'
import { firstText, isSameId } from '@/global/request/values'
import { storage } from '@/global/device/storage'
import { plainText } from '@/global/text/markup'

/** The signed-in member, as the site sends them in its reply to the sign-in. */
export interface Viewer {
  iUserId?: number | string
  sTitle?: string
  sFullName?: string
  imgIcon?: string
  sProfilePhotoUrl?: string
  bTeamGoal?: boolean | number | string
  [field: string]: any
}

const KEY = 'viewer'
const state = reactive({ record: {} as Viewer, read: false })

function write(record: Viewer) {
  // The same object stays: whoever holds it shows the change.
  for (const field in state.record) if (!(field in record)) delete state.record[field]
  Object.assign(state.record, record)
  state.read = true
  storage.setRecord(KEY, record)
}

function get(): Viewer
function get(field: string): any
function get(field?: string) {
  if (!state.read) {
    state.record = storage.getRecord<Viewer>(KEY) ?? {}
    state.read = true
  }
  return field ? state.record[field] : state.record
}

/** The record of the signed-in member. It's reactive: screens show its changes by themselves. */
export const $viewer = {
  get,
  /** For texts that speak to the member. */
  firstName: (): string => plainText(firstText(get('profile')?.first_name, get('sTitle'))),
  isKnown: (): boolean => !!get('iUserId'),
  /** Texts speak to the member, and about all others. */
  is: (id: unknown): boolean => !!get('iUserId') && isSameId(id, get('iUserId')),
  set: (record?: Viewer): void => write({ ...record }),
  reset: (): void => write({}),
  update: (fields: Viewer): void => write({ ...get(), ...fields }),
}
