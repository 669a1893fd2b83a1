import { reactive } from 'vue'
import { t } from '@/global/language/language'
import { $http2 } from '@/global/request/http2'
import { ifRefused, Refusal, type Reply } from '@/global/request/reply'
import { send, type SendOptions } from '@/global/request/send'
import { sessionBegins } from '@/global/session/session'
import { leaveApp } from './entrance'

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

/** Sends a sign-up record. An account that must wait leads back to the start. */
export async function sendSignup(
  api: string,
  record: SignupRecord,
  tokenField: string,
  options: SendOptions,
): Promise<Reply | undefined> {
  let code: unknown
  const refused = ifRefused(refusal => {
    unanswered = undefined
    code = refusal.reply.error_code
    throw refusal
  })
  const via = () => {
    unanswered = record.sEmail
    return $http2.post(api, record, { needs: tokenField }).catch(refused)
  }
  const reply = await send(api, record, { toast: false, ...options, via })
  if (!reply && VERIFY_FIRST.includes(String(code)) && !options.isClosed?.()) leaveApp()
  return reply
}

/** If the address is taken since an earlier answer got lost, the person learns that their account exists. */
export const checkEmail = (data: { sEmail: string }): Promise<Reply> =>
  $http2.post('user/signup_check_email', data).catch(
    ifRefused(refusal => {
      throw data.sEmail === unanswered ? new Refusal(t('Your account has been made. You can sign in now.')) : refusal
    }),
  )
