import { $modal } from '@/global/dialog/modal'
import { changeFailed } from '@/global/request/changes'
import { fetchReply } from '@/global/request/http2'
import { ifRefused } from '@/global/request/reply'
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
const isSessionOver = (): Promise<boolean> =>
  fetchReply($site.getApiUrl('core/allows')).then(
    () => false,
    ifRefused(() => true),
  )

// From a form there is no other way to the sign-in than "Cancel", which would drop what was entered.
changeFailed.add(async () => {
  if (!$session.isOpen() || !hasEntered() || !(await isSessionOver().catch(() => false))) return
  const question = 'Your session has ended. Sign in again? What you have entered will be here again after that.'
  if (await $modal.ask(question)) await signInAgain()
})
