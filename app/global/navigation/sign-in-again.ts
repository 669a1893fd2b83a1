import { $modal } from '@/global/dialog/modal'
import { changeFailed } from '@/global/request/changes'
import { fetchReply } from '@/global/request/http2'
import { HttpError, Refusal } from '@/global/request/reply'
import { $session, endSession } from '@/global/session/session'
import { hasEntered, mayEndSession } from '@/global/visit/entered'
import { $site } from '@/settings/site'
import { goToPage } from './navigation'

/** For when the site has ended the session, or may have. */
export async function signInAgain(): Promise<void> {
  if (!(await mayEndSession())) return
  endSession()
  goToPage('#/app/signin')
}

/** The site refuses everything then, even this. */
async function isSessionOver(): Promise<boolean> {
  try {
    await fetchReply($site.getApiUrl('core/allows'))
    return false
  } catch (error) {
    return error instanceof Refusal || (error instanceof HttpError && [401, 403].includes(error.status))
  }
}

// From a form there is no other way to the sign-in than "Cancel", which would drop what was entered.
changeFailed.add(async () => {
  if (!$session.isOpen() || !hasEntered() || !(await isSessionOver())) return
  const question = 'Your session has ended. Sign in again? What you have entered will be here again after that.'
  if (await $modal.ask(question)) await signInAgain()
})
