import { reactive } from 'vue'
import { t } from '@/global/language/language'
import { $http2 } from '@/global/request/http2'
import { ifRefused, Refusal, type Reply } from '@/global/request/reply'
import type { SendOptions } from '@/global/request/send'
import { sessionBegins } from '@/global/session/session'
import { signOutToSignup } from './entrance'

/** What the site learns of a new member. */
export interface SignupRecord {
  sFirstName?: string
  sLastName?: string
  sEmail?: string
  sPassword?: string
  sTimeZone?: string
  sHashTrack?: string
  sCodeInvitePartner?: string
  iUserId?: number | string
  [field: string]: unknown
}

/** What was typed stays until a session begins, whatever else is opened meanwhile. */
export const userSignupData = reactive({ data: {} as SignupRecord })
/** The e-mail address of a sign-up whose answer got lost: its account may exist. */
let unanswered: string | undefined
sessionBegins.add(() => void (userSignupData.data = {}))

/** The account is made, but its e-mail address must be verified, or the site must approve it, before it can be used. */
const VERIFY_FIRST = ['4', '5']

/**
 * For the action that sends a sign-up record, perhaps after a `check`. An account that must wait leads back to the
 * start.
 */
export function signupBy(
  api: string,
  tokenField: string,
  check?: (record: SignupRecord) => Promise<unknown>,
): SendOptions {
  let mustWait = false
  const refused = ifRefused(refusal => {
    unanswered = undefined
    mustWait = VERIFY_FIRST.includes(String(refusal.reply.error_code))
    throw refusal
  })
  const via = async (record: SignupRecord) => {
    await check?.(record)
    unanswered = record.sEmail
    return $http2.post(api, record, { needs: tokenField }).catch(refused)
  }
  return { toast: false, via, undo: () => mustWait && signOutToSignup() }
}

/** If the address is taken since an earlier answer got lost, the person learns that their account exists. */
export const checkEmail = ({ sEmail }: SignupRecord): Promise<Reply> =>
  $http2.post('user/signup_check_email', { sEmail }, { kind: 'load' }).catch(
    ifRefused(refusal => {
      throw sEmail === unanswered ? new Refusal(t('Your account has been created. You can sign in now.')) : refusal
    }),
  )
