import { shallowReactive } from 'vue'
import { saveFocus, saveOpener } from '@/global/visit/keep-focus'
import { ignoreSecondTap } from '@/global/device/second-tap'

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
  /** It stays open when another screen opens. */
  stays: boolean
  /** Undefined while it's still loading. */
  overlay?: Overlay
  close: () => void
}

/** The open layers, and those that are still loading, with the topmost last. A layer that is fading out isn't included. */
const layers = shallowReactive(new Set<Layer>())

/** Also true while the first one is still loading. */
export const hasOverlay = (): boolean => layers.size > 0

/**
 * Whether the screen must be hidden from screen readers and the Tab key, so that they stay in the layer above it. Not while
 * that layer is still loading: the focus is still on the screen then, and browsers ignore `aria-hidden` around the focused
 * element.
 */
export const isScreenCovered = (): boolean => [...layers].some(({ overlay }) => overlay)

/** Hides all overlays except the topmost one from screen readers and the Tab key. */
function hideCoveredOverlays() {
  const overlays = [...layers].flatMap(({ overlay }) => overlay ?? [])
  const top = overlays.at(-1)
  for (const overlay of overlays) {
    overlay.ariaHidden = overlay === top ? null : 'true'
    overlay.inert = overlay !== top
  }
}

/** Closes the topmost layer, even if it's still loading. Returns false if there is none. */
export function closeTopOverlay(): boolean {
  const top = [...layers].at(-1)
  if (!top) return false
  // Like a tap beside it: a window first asks the member if they would lose what they have entered.
  if (top.overlay) void top.overlay.dismiss(undefined, 'backdrop')
  else top.close()
  return true
}

export function closeOverlays(): void {
  for (const { stays, close } of layers) if (!stays) close()
}

/**
 * Once the overlay has closed, this gives the focus back to the element that opened it. Ionic would do so as well, but would
 * also scroll to that element, and away from what the member has just added. Because this removes the focus now, Ionic
 * finds no element to return it to.
 */
function restoreFocusAfter(overlay: Overlay): void {
  const giveBack = saveFocus()
  // For a dialog that opens from this overlay, and closes when this one is gone.
  saveOpener(overlay)
  ;(document.activeElement as HTMLElement | null)?.blur()
  void overlay.onDidDismiss().then(giveBack)
}

/** Closes an overlay. While it's fading out, neither the member nor Ionic can use it. */
function dismissOverlay(overlay: Overlay): void {
  for (const part of overlay.children) (part as HTMLElement).inert = true
  overlay.ariaHidden = 'true'
  // Otherwise a tap beside this overlay, or Escape, would make Ionic close it again while it's still fading out.
  overlay.backdropDismiss = false
  // Otherwise Ionic would take the focus away from a text box below, to which the member may have returned already.
  overlay.keyboardClose = false
  void overlay.dismiss()
}

/** Opens the overlay of a layer, once it has loaded. */
function presentOverlay(layer: Layer, overlay: Overlay): void {
  // Moves this layer to the end, because it opens above whatever has opened while it was loading.
  layers.delete(layer)
  layers.add(layer)
  layer.overlay = overlay
  ignoreSecondTap()
  void overlay.onWillDismiss().then(layer.close)
  restoreFocusAfter(overlay)
  hideCoveredOverlays()
  void overlay.present().then(() => {
    // Ionic has just made this overlay visible to screen readers, even if it was closed or covered while it opened.
    hideCoveredOverlays()
    if (!layers.has(layer)) overlay.ariaHidden = 'true'
    // In an alert with a text box, the member can start typing at once.
    else overlay.querySelector<HTMLElement>('.alert-input')?.focus()
  })
}

/**
 * Shows the Ionic overlay that `create` makes. The overlay's buttons call `close` with an answer. This function returns the
 * answer at once, while the overlay is still fading out, or undefined if the overlay is closed in any other way. With
 * `stays`, it stays open when another screen opens.
 */
export const showOverlay = <Answer>(
  create: (close: (answer?: Answer) => void) => Promise<Overlay | undefined>,
  { stays = false } = {},
): Promise<Answer | undefined> =>
  new Promise((resolve, reject) => {
    const close = (answer?: Answer) => {
      if (!layers.delete(layer)) return
      hideCoveredOverlays()
      ignoreSecondTap()
      if (layer.overlay) dismissOverlay(layer.overlay)
      resolve(answer)
    }
    const layer: Layer = { stays, close: () => close() }
    const open = async () => {
      const overlay = await create(close)
      const wasClosed = !layers.has(layer)
      if (overlay && !wasClosed) return presentOverlay(layer, overlay)
      overlay?.remove()
      close()
    }
    layers.add(layer)
    ignoreSecondTap()
    open().catch(error => {
      layers.delete(layer)
      reject(error)
    })
  })
