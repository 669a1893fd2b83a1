import { $modal } from '@/global/dialog/modal'
import { changeFailed, reloadRefused } from '@/global/request/changes'
import { isSessionOver } from '@/global/session/permissions'
import { $session } from '@/global/session/session'
import { endSession } from '@/global/visit/end-session'
import { confirmLosingPhotos } from '@/global/visit/entered'

/** Signs out and opens the sign-in, for a session that may be over. Asks first if photos would be lost. */
export async function returnToSignIn(): Promise<void> {
  if (!(await confirmLosingPhotos())) return
  endSession('#/app/signin')
}

async function offerSignInAgain(): Promise<void> {
  if (!$session.isOpen() || !(await isSessionOver())) return
  const question = 'Your session has ended. Sign in again? What you have entered will be here again after that.'
  if (await $modal.ask(question)) await returnToSignIn()
}

let isOffering = false

function offerOnce() {
  // Several requests may fail at once, but the member is asked only once.
  if (isOffering) return
  isOffering = true
  void offerSignInAgain().finally(() => (isOffering = false))
}

// If a change fails because the session has ended, the member must sign in again. Otherwise only screens that can't be
// loaded offer that, and somebody who writes a comment, for example, would have to find one.
changeFailed.add(offerOnce)
// The screen still shows what was loaded before the session has ended, perhaps weeks ago.
reloadRefused.add(offerOnce)
