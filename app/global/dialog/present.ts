import { coverTap } from '@/global/device/cover-tap'

interface Overlay extends HTMLElement {
  present: () => Promise<void>
  dismiss: () => Promise<boolean>
  onWillDismiss: () => Promise<unknown>
}

/** Everything that is open over the screen, or about to, and goes when that does. */
const closers = new Set<() => void>()

export function closeOverlays(): void {
  for (const close of closers) close()
}

/**
 * Shows something over the screen. It answers at the tap, not once it has left; what is closed in another way answers
 * nothing. `create` hands over the function that takes the answer.
 */
export async function present<Answer>(
  create: (answer: (value?: Answer) => void) => Promise<Overlay | undefined>,
  { stays = false } = {},
): Promise<Answer | undefined> {
  let overlay: Overlay | undefined
  let isOpen = true
  let finish = (_value?: Answer) => {}
  const answered = new Promise<Answer | undefined>(done => (finish = done))
  const answer = (value?: Answer) => {
    if (!isOpen) return
    isOpen = false
    coverTap()
    finish(value)
    if (!overlay) return
    for (const part of overlay.children) (part as HTMLElement).inert = true
    overlay.ariaHidden = 'true'
    void overlay.dismiss()
  }
  const close = () => answer()

  if (!stays) closers.add(close)
  coverTap()
  try {
    overlay = await create(answer)
    if (overlay && isOpen) {
      coverTap()
      void overlay.onWillDismiss().then(close)
      void overlay.present()
    } else {
      overlay?.remove()
      close()
    }
    return await answered
  } finally {
    closers.delete(close)
  }
}
