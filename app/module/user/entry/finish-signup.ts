import { headers } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import { send } from '@/global/request/send'
import { openAsRoot } from '@/global/navigation/navigation'
import { $session, startSession } from '@/global/session/session'
import { storage } from '@/global/device/storage'
import { $viewer } from '@/global/session/viewer'
import { getSignupOptions, type SignupRecord } from './signup-data'

/** A new account. The site turns it into a member only at the second step of the sign-up: see `importData`. */
interface Account {
  record: SignupRecord
  /** The pending second step, so that `importData` doesn't begin it twice. */
  activation?: Promise<boolean>
}

/** The account between the two steps of its sign-up. */
let newAccount: Account | undefined

/** Runs once the account exists. Opens the welcome page, and meanwhile turns the account into a member: see `importData`. */
export function signupSuccess(reply: Reply, record: SignupRecord): void {
  const hasSignedInMeanwhile = $session.isOpen()
  if (hasSignedInMeanwhile) return
  openAsRoot('#/app/goal/welcomes')
  const token = String(reply.token_id || '')
  storage.set('token', token)
  headers.token = token
  newAccount = { record: { ...record, iUserId: reply.iUserId } }
  void importData()
}

/** The second step of the sign-up: turns the new account into a member. Returns true once the member can use the app. */
export async function importData(): Promise<boolean> {
  const account = newAccount
  if (!account) return $viewer.isKnown()
  account.activation ??= completeSignup(account).finally(() => (account.activation = undefined))
  return account.activation
}

async function completeSignup({ record }: Account): Promise<boolean> {
  const api = 'user/userImportData'
  const reply = await send(api, record, getSignupOptions(api, 'token'))
  if (!reply) return false
  newAccount = undefined
  startSession(reply)
  return true
}
