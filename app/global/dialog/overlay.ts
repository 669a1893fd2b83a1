import type { Component } from 'vue'
import { actionSheetController, modalController } from '@ionic/vue'
import { discardInput, confirmLeaving } from '@/global/visit/entered'
import { isSet } from '@/global/request/values'
import { type Sentence, t } from '@/global/language/language'
import { $modal } from './modal'
import { showOverlay } from './show-overlay'
import { isWindowOpen, keepWindowOpen, makeWindowHost, makeWindowState } from './windows'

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
export function getSheetRows(actions: Action[]): Action[] {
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
  const rows = getSheetRows(actions)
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
type Result<C> = Props<C> extends { close: (result?: infer R) => void } ? (unknown extends R ? void : R) : never

/**
 * Loads a component, shows it over the screen, and returns what it passes to its prop `close`. Nothing happens if the
 * component is already open on this screen, for example after a double tap.
 *
 *     const again = await openModal(() => import('./goal-completed.vue'), { name }, 'popup')
 *
 * - page: covers the screen
 * - sheet: comes up from below, as high as its content
 * - popup: a small card in the middle; a tap beside it doesn't close it, because the member may have typed something there
 * - clear: covers the screen, which shows through wherever the component draws nothing
 */
export async function openModal<C extends Closable>(
  load: () => Promise<{ default: C }>,
  props: Omit<Props<C>, 'close'>,
  kind: 'page' | 'sheet' | 'popup' | 'clear' = 'page',
): Promise<Result<C> | undefined> {
  /** Closes the Ionic modal around the window. If the window opens again later, it gets a new modal. */
  let closeModal = (_result?: Result<C>) => {}
  /** If there is no result, and the member would lose much of what they have entered, this asks them first. */
  const closeWindow = async (result?: Result<C>) => {
    if (result !== undefined) discardInput(appWindow)
    else if (!(await confirmLeaving(appWindow))) return
    // If a link has led to another screen meanwhile, this keeps the window from opening again when the member comes back.
    appWindow.isClosed = true
    closeModal(result)
  }
  const appWindow = makeWindowState({ ...props, close: closeWindow }, kind === 'sheet')
  const openIonicModal = () =>
    showOverlay<Result<C>>(async closeOverlay => {
      closeModal = closeOverlay
      // A window that opens again still has its component. If each had to load its component first, several windows
      // might open in another order than before.
      const opensAgain = !!appWindow.component
      const component = appWindow.component ?? ((await load()).default as unknown as Component)
      if (!opensAgain && isWindowOpen(component)) return
      appWindow.component = component
      if (kind === 'sheet') $modal.clearToast()
      const modal = await modalController.create({
        component: makeWindowHost(appWindow) as never,
        cssClass: `modal-${kind}`,
        // "backdrop" stands for a tap beside the window, and for the back key.
        canDismiss: async (_data, role) => role !== 'backdrop' || confirmLeaving(appWindow),
      })
      // Ignores taps beside the popup.
      if (kind === 'popup') modal.addEventListener('ionBackdropTap', event => event.stopPropagation(), true)
      return modal
    })
  try {
    return await keepWindowOpen(appWindow, openIonicModal)
  } catch (error) {
    console.error(error)
    void $modal.alert(t('Can not load data from server'))
  }
}
