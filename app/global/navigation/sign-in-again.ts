import { $modal } from '@/global/dialog/modal'
import { changeFailed } from '@/global/request/changes'
import { isSessionOver } from '@/global/session/permissions'
import { $session, endSession } from '@/global/session/session'
import { hasEntered, confirmSignOut } from '@/global/visit/entered'
import { goToPage } from './navigation'

/** For when the site has ended the session, or may have. */
export async function signInAgain(): Promise<void> {
  if (!(await confirmSignOut())) return
  endSession()
  goToPage('#/app/signin')
}

async function offerSession(): Promise<void> {
  if (!$session.isOpen() || !hasEntered() || !(await isSessionOver())) return
  const question = 'Your session has ended. Sign in again? What you have entered will be here again after that.'
  if (await $modal.ask(question)) await signInAgain()
}

/** Several changes may be refused at once. */
let offer: Promise<void> | undefined
// From a form there is no other way to the sign-in than "Cancel", which would drop what was entered.
changeFailed.add(() => void (offer ??= offerSession().finally(() => (offer = undefined))))
