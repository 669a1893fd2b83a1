import { shallowReactive } from 'vue'
import { saveFocus, saveOpener } from '@/global/visit/keep-focus'
import { coverTap } from '@/global/device/cover-tap'

interface Overlay extends HTMLElement {
  backdropDismiss: boolean
  keyboardClose: boolean
  present: () => Promise<void>
  dismiss: (data?: unknown, role?: string) => Promise<boolean>
  onWillDismiss: () => Promise<unknown>
  onDidDismiss: () => Promise<unknown>
}

/** A window, a sheet or an alert over the screen. */
interface Layer {
  stays: boolean
  /** Not there yet while it's still loading. */
  overlay?: Overlay
  close: () => void
}

/** The topmost last. What is fading away is none any more. */
const layers = shallowReactive(new Set<Layer>())

export const hasOpenOverlay = (): boolean => layers.size > 0

/**
 * A screen reader stays in what lies above. Not while that is still loading: the browser hides nothing in which the focus
 * is.
 */
export const hidesScreen = (): boolean => [...layers].some(({ overlay }) => overlay)

/** Nor does it get into what lies under another one. */
function hideCovered() {
  const overlays = [...layers].flatMap(({ overlay }) => overlay ?? [])
  const top = overlays.pop()
  for (const overlay of overlays) overlay.ariaHidden = 'true'
  if (top) top.ariaHidden = null
}

/** Closes what lies on top, or is about to, and answers whether something did. */
export function closeTopOverlay(): boolean {
  const top = [...layers].at(-1)
  if (top?.overlay) void top.overlay.dismiss(undefined, 'backdrop')
  else top?.close()
  return !!top
}

export function closeOverlays(): void {
  for (const { stays, close } of layers) if (!stays) close()
}

/**
 * What has opened an overlay has the focus again afterwards. The kit would also scroll there, although the screen may
 * have moved on to what the member has added.
 */
function keepFocus(overlay: Overlay): void {
  const giveBack = saveFocus()
  saveOpener(overlay)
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
  let finish = (_value?: Answer) => {}
  const answered = new Promise<Answer | undefined>(done => (finish = done))
  const answer = (value?: Answer) => {
    if (!layers.delete(layer)) return
    hideCovered()
    coverTap()
    finish(value)
    const { overlay } = layer
    if (!overlay) return
    for (const part of overlay.children) (part as HTMLElement).inert = true
    overlay.ariaHidden = 'true'
    // The back key means what lies below, although this one is still fading.
    overlay.backdropDismiss = false
    // Nor does a text box below lose the focus, if the member is led back to it.
    overlay.keyboardClose = false
    void overlay.dismiss()
  }
  const layer: Layer = { stays, close: () => answer() }

  layers.add(layer)
  coverTap()
  try {
    const overlay = await create(answer)
    if (overlay && layers.delete(layer)) {
      // It lies above what has opened while it was loading.
      layers.add(layer)
      layer.overlay = overlay
      coverTap()
      void overlay.onWillDismiss().then(layer.close)
      keepFocus(overlay)
      hideCovered()
      void overlay.present().then(() => {
        // The kit lets a screen reader in, even if it has been answered or covered meanwhile.
        hideCovered()
        if (!layers.has(layer)) overlay.ariaHidden = 'true'
        // An alert with a text box asks for nothing else.
        else overlay.querySelector<HTMLElement>('.alert-input')?.focus()
      })
    } else {
      overlay?.remove()
      answer()
    }
    return await answered
  } finally {
    layers.delete(layer)
  }
}
