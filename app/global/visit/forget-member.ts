import { storage } from '@/global/device/storage'
import { STORED_KEY, readTextsByMember, storeMemberTexts } from './stored-entered'

/** Clears the app's storage after a member has deleted their account. What others on this phone were entering stays. */
export function forgetMember(memberId: string): void {
  const all = readTextsByMember()
  storage.clear()
  storage.setRecord(STORED_KEY, all)
  storeMemberTexts(memberId, [])
}
