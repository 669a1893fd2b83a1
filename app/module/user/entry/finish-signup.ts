import { headers } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import { send } from '@/global/request/send'
import { goToSection } from '@/global/navigation/navigation'
import { $session, sessionEnds, startSession } from '@/global/session/session'
import { storage } from '@/global/device/storage'
import { $viewer } from '@/global/session/viewer'
import { signupBy, type SignupRecord } from './signup-data'

/** An account whose member record the site has still to make. */
interface Account {
  token: string
  record: SignupRecord
  running?: Promise<boolean>
}

let account: Account | undefined
sessionEnds.add(() => (account = undefined))

/** A new account exists: the person is welcomed while the site makes a member of it. */
export function signupSuccess(reply: Reply, record: SignupRecord): void {
  goToSection('#/app/goal/welcomes')
  const token = String(reply.token_id || '')
  storage.set('token', token)
  headers.token = token
  account = { token, record: { ...record, iUserId: reply.iUserId } }
  void importData()
}

/**
 * Answers whether the new member can go on, and asks the site again if the last try failed. The welcome page's button
 * runs it:
 *
 *     if (await importData()) goToSection('#/app/goals')
 */
export async function importData(): Promise<boolean> {
  const current = account
  if (!current) return $viewer.isKnown()
  current.running ??= runImport(current).finally(() => (current.running = undefined))
  return current.running
}

async function runImport(current: Account): Promise<boolean> {
  const isClosed = () => $session.token() !== current.token
  const api = 'user/userImportData'
  const reply = await send(api, current.record, { ...signupBy(api, 'token'), isClosed })
  if (!reply) return false
  account = undefined
  // The account's token was never a session, so there is none to end.
  storage.remove('token')
  headers.token = ''
  startSession(reply)
  return true
}
