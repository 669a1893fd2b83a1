import type { Component } from 'vue'
import { actionSheetController, modalController } from '@ionic/vue'
import { discardOpenInputs, confirmDiscard } from '@/global/visit/entered'
import { isSet } from '@/global/request/values'
import { type Sentence, t } from '@/global/language/language'
import { $modal } from './modal'
import { showOverlay } from './show-overlay'
import { addWindow, type AppWindow, isWindowOpen, removeWindow, waitForReturn } from './windows'

/** A row of an action sheet. */
export interface Action {
  text: Sentence
  run: () => unknown
  /** Hides the row if this is false, or undefined. Without this property the row is always shown. */
  show?: unknown
  /** For rows such as "Delete", which are shown last and in red. */
  destructive?: boolean
  /** In a sheet of choices: the current choice, which is highlighted. */
  chosen?: boolean
  icon?: string
}

/**
 * Returns the rows to show: those without a property `show`, and those where it's set. `show: undefined` hides a row,
 * because it comes from a flag that the server has left out.
 */
export const filterShown = <A extends { show?: unknown }>(actions: A[]): A[] =>
  actions.filter(action => !('show' in action) || isSet(action.show))

/** Returns the rows to show in a sheet. A destructive row comes last, and of several only the last one is shown. */
export function arrangeSheetRows(actions: Action[]): Action[] {
  const shown = filterShown(actions)
  const harmless = shown.filter(({ destructive }) => !destructive)
  const lastDestructive = shown.findLast(({ destructive }) => destructive)
  return lastDestructive ? [...harmless, lastDestructive] : harmless
}

/**
 * Opens an action sheet, and runs the action that the member chooses. Without any rows to show, nothing opens.
 *
 *     openSheet([
 *       { text: 'Edit', run: vm.edit, show: item.canEdit() },
 *       { text: 'Delete', run: vm.remove, destructive: true },
 *     ])
 */
export async function openSheet(actions: Action[]): Promise<void> {
  const rows = arrangeSheetRows(actions)
  if (!rows.length) return
  $modal.clearToast()
  /** If some rows have an icon, this aligns the labels of the other rows with theirs. */
  const cssClass = rows.some(({ icon }) => icon) ? 'indented' : ''
  const chosen = await showOverlay<Action>(close =>
    actionSheetController.create({
      htmlAttributes: { 'aria-label': t('Actions') },
      buttons: [
        ...rows.map(row => ({
          text: t(row.text),
          icon: row.icon,
          cssClass: row.icon ? '' : cssClass,
          role: row.destructive ? 'destructive' : row.chosen ? 'selected' : undefined,
          handler: () => close(row),
        })),
        { text: t('Cancel'), role: 'cancel', cssClass },
      ],
    }),
  )
  await chosen?.run()
}

/** A component that `openModal` can show. It calls its prop `close` with its result. */
export type Closable<P = object> = abstract new (...args: any) => { $props: P & { close?: (result?: any) => void } }
type Props<C> = C extends abstract new (...args: any) => { $props: infer P } ? P : never
/** What the component passes to `close`. Void if it passes nothing. */
type Result<C> = Props<C> extends { close: (result?: infer R) => void } ? (unknown extends R ? void : R) : never

/**
 * - page: covers the screen
 * - sheet: comes up from below, as high as its content
 * - popup: a small card in the middle; a tap beside it doesn't close it, because the member may have typed something there
 * - clear: covers the screen, which shows through wherever the component draws nothing
 */
type WindowKind = 'page' | 'sheet' | 'popup' | 'clear'

/**
 * Loads a component, shows it over the screen, and returns what it passes to its prop `close`. Nothing happens if the
 * component is already open on this screen, for example after a double tap.
 *
 *     const again = await openModal(() => import('./goal-completed.vue'), { name }, 'popup')
 */
export async function openModal<C extends Closable>(
  load: () => Promise<{ default: C }>,
  props: Omit<Props<C>, 'close'>,
  kind: WindowKind = 'page',
): Promise<Result<C> | undefined> {
  let result: Result<C> | undefined
  /** Closes the Ionic modal that is around the window now. Each time that the window opens, it gets a new one. */
  let closeModal = () => {}
  /** If there is no result, and the member would lose much of what they have entered, this asks them first. */
  const closeWindow = async (newResult?: Result<C>) => {
    if (newResult !== undefined) discardOpenInputs(appWindow)
    else if (!(await confirmDiscard(appWindow))) return
    result = newResult
    appWindow.isClosed = true
    closeModal()
  }
  const appWindow = addWindow({ ...props, close: closeWindow })
  const showWindow = () =>
    showOverlay<void>(async closeOverlay => {
      closeModal = closeOverlay
      // A window that opens again still has its component. If each had to load its component first, several windows
      // might open in another order than before.
      const component = appWindow.component ?? ((await load()).default as unknown as Component)
      const modal = await createModal(appWindow, kind)
      const isFirstTime = !appWindow.component
      if (isFirstTime && isWindowOpen(component)) return void modal.remove()
      appWindow.component = component
      if (kind === 'sheet') $modal.clearToast()
      return modal
    })
  try {
    await showWindow()
    // A sheet doesn't open again, because it has usually served its purpose by then.
    while (kind !== 'sheet' && (await waitForReturn(appWindow))) await showWindow()
    return result
  } catch (error) {
    console.error(error)
    void $modal.alert(t('Can not load data from server'))
  } finally {
    void removeWindow(appWindow)
  }
}

/** Creates an Ionic modal around a window. */
async function createModal(appWindow: AppWindow, kind: WindowKind): Promise<HTMLIonModalElement> {
  const modal = await modalController.create({
    component: appWindow.element,
    cssClass: `modal-${kind}`,
    // "backdrop" stands for a tap beside the window, and for the back key.
    canDismiss: async (_data, role) => role !== 'backdrop' || confirmDiscard(appWindow),
  })
  modal.append(appWindow.element)
  // Ionic's `tabindex` would keep the Tab key from coming back to the window after its last button.
  modal.removeAttribute('tabindex')
  // The last modal has disabled it while fading out.
  appWindow.element.inert = false
  // By default, Ionic would remove the element once the modal has faded out. It may be in the next modal by then.
  modal.delegate = { attachViewToDom: async () => appWindow.element, removeViewFromDom: async () => {} }
  // Ignores taps beside the popup.
  if (kind === 'popup') modal.addEventListener('ionBackdropTap', event => event.stopPropagation(), true)
  // Labels the dialog with its title, which screen readers announce when it opens.
  modal.addEventListener('willPresent', () => {
    const title = modal.querySelector(':is(h1, h2):not(:empty)')
    modal.shadowRoot!.querySelector('[role=dialog]')!.ariaLabel = title?.textContent ?? null
  })
  return modal
}
