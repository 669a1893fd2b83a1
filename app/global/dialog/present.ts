import { noteFocus } from '@/global/visit/keep-focus'
import { coverTap } from '@/global/device/cover-tap'

interface Overlay extends HTMLElement {
  backdropDismiss: boolean
  present: () => Promise<void>
  dismiss: () => Promise<boolean>
  onWillDismiss: () => Promise<unknown>
  onDidDismiss: () => Promise<unknown>
}

/** The windows, sheets and alerts that are open over the screen, the topmost last. Not those that are fading away. */
export const getOverlays = () =>
  [
    ...document.querySelectorAll<HTMLIonModalElement>(
      ':is(ion-alert, ion-action-sheet, ion-modal):not(.overlay-hidden)',
    ),
  ].filter(overlay => overlay.backdropDismiss)

/** Closes what lies on top, and answers whether something did. */
export function closeTop(): boolean {
  const top = getOverlays().at(-1)
  void top?.dismiss(undefined, 'backdrop')
  return !!top
}

/** Close what is open over the screen, or about to open. */
const closers = new Set<() => void>()

export function closeOverlays(): void {
  for (const close of closers) close()
}

/**
 * What has opened an overlay has the focus again afterwards. The kit would also scroll there, although the screen may
 * have moved on to what the member has added.
 */
function keepFocus(overlay: Overlay): void {
  const giveBack = noteFocus()
  ;(document.activeElement as HTMLElement | null)?.blur()
  void overlay.onDidDismiss().then(giveBack)
}

/**
 * Shows one of the kit's overlays. `create` makes it, and gives its buttons the function that takes the answer. This
 * ends as soon as one is tapped, while the overlay is still fading away. Closed in another way, it answers nothing. One
 * that `stays` isn't closed when the next screen opens.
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
    // The back key means what lies below, although this one is still fading.
    overlay.backdropDismiss = false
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
      keepFocus(overlay)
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
