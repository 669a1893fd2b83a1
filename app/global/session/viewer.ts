import { reactive } from 'vue'
import { firstText } from '@/global/base/item/values'
import { storage } from '@/global/device/storage'
import { plainText } from '@/global/text/markup'

/** The signed-in member, as the site sends them in its reply to the sign-in. */
export interface Member {
  iUserId?: number | string
  sTitle?: string
  sFullName?: string
  imgIcon?: string
  sProfilePhotoUrl?: string
  bTeamGoal?: boolean | number | string
  [field: string]: any
}

const KEY = 'viewer'
const state = reactive({ record: {} as Member, read: false })

function write(record: Member) {
  state.record = record
  state.read = true
  storage.setRecord(KEY, record)
}

function get(): Member
function get(field: string): any
function get(field?: string) {
  if (!state.read) {
    state.record = storage.getRecord<Member>(KEY) ?? {}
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
  set: (record?: Member): void => write({ ...record }),
  reset: (): void => write({}),
  update: (fields: Member): void => write({ ...get(), ...fields }),
}
