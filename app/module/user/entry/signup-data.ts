import { reactive } from 'vue'
import { t } from '@/global/language/language'
import { $http2 } from '@/global/request/http2'
import { $modal } from '@/global/dialog/modal'
import { goToPage } from '@/global/navigation/navigation'
import { Cancelled, ifRefused, Refusal } from '@/global/request/reply'
import { getErrorMessage, type SendOptions } from '@/global/request/send'
import { $session, sessionBegins } from '@/global/session/session'
import { endSession } from '@/global/visit/end-session'

/** What the sign-up sends to the site. */
export interface SignupRecord {
  sFirstName?: string
  sLastName?: string
  sEmail?: string
  sPassword?: string
  sTimeZone?: string
  /** The code from the link of an invitation. */
  sHashTrack?: string
  /** The code from an invitation to be somebody's success partner. */
  sCodeInvitePartner?: string
  iUserId?: number | string
  [field: string]: unknown
}

/** What was typed into the sign-up. It's kept until a session begins, even if other screens are opened meanwhile. */
export const userSignupData = reactive({ data: {} as SignupRecord })
sessionBegins.add(() => void (userSignupData.data = {}))

/** The e-mail address of a sign-up to which no response has come. Its account may exist. */
let unansweredEmail: string | undefined

/** Error codes for an account that exists, but must be verified by e-mail or approved by the site before it can be used. */
const VERIFY_FIRST = ['4', '5']

/**
 * The options for a `send` with the data of a sign-up. `check` runs before the request, and throws if it must not be sent.
 * `tokenField` is the field of the response without which the sign-up has failed. If the new account must be verified before
 * it can be used, the app returns to the sign-up.
 */
export function getSignupOptions(
  api: string,
  tokenField: string,
  check?: (record: SignupRecord) => Promise<unknown>,
): SendOptions {
  return {
    toast: false,
    async request(record: SignupRecord) {
      await check?.(record)
      unansweredEmail = record.sEmail
      return $http2.post(api, record, { replyNeeds: tokenField }).catch(
        ifRefused(async refusal => {
          unansweredEmail = undefined
          const mustVerify = VERIFY_FIRST.includes(String(refusal.reply.error_code))
          if (!mustVerify) throw refusal
          await $modal.alert(getErrorMessage(refusal))
          if ($session.isOpen()) endSession('#/app/signup')
          else goToPage('#/app/signup')
          throw new Cancelled()
        }),
      )
    },
  }
}

/**
 * Throws if the e-mail address is taken. If it's taken because the response to an earlier sign-up got lost, the person reads
 * that their account has been created.
 */
export async function ensureEmailIsFree({ sEmail }: SignupRecord): Promise<void> {
  await $http2.post('user/signup_check_email', { sEmail }, { kind: 'load' }).catch(
    ifRefused(refusal => {
      const isOwnAccount = sEmail === unansweredEmail
      throw isOwnAccount ? new Refusal(t('Your account has been created. You can sign in now.')) : refusal
    }),
  )
  // The person has signed in meanwhile.
  if ($session.isOpen()) throw new Cancelled()
}
