import { storage } from '@/global/device/storage'
import { STORED_KEY, readStoredByMember, storeForMember } from './stored-entered'

/** Clears the app's storage after a member has deleted their account. What others on this phone were entering stays. */
export function forgetMember(memberId: string): void {
  const all = readStoredByMember()
  storage.clear()
  storage.setRecord(STORED_KEY, all)
  storeForMember(memberId, [])
}
