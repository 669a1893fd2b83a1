import type { Component } from 'vue'
import { actionSheetController, modalController } from '@ionic/vue'
import { dropEntered, confirmLeave } from '@/global/visit/entered'
import { isSet } from '@/global/request/values'
import { type Sentence, t } from '@/global/language/language'
import { $modal } from './modal'
import { present } from './present'
import { isShown, makePlace, makeWindow, showWindow } from './windows'

/** A row of an action sheet. */
export interface Action {
  text: Sentence
  run: () => unknown
  /** False leaves the row out. */
  show?: unknown
  /** It deletes something: it stands last and in red. */
  destructive?: boolean
  /** For a sheet of choices: this is the present one. */
  chosen?: boolean
  icon?: string
}

/** Leaves out the rows whose `show` isn't set. It counts as not set if the site has left it out, too. */
export const filterShown = <A extends { show?: unknown }>(actions: A[]): A[] =>
  actions.filter(action => !('show' in action) || isSet(action.show))

/** The rows in the order of a sheet. Of several destructive ones only the last is shown. */
export function getSheetRows(actions: Action[]): Action[] {
  const shown = filterShown(actions)
  return [
    ...shown.filter(({ destructive }) => !destructive),
    ...shown.filter(({ destructive }) => destructive).slice(-1),
  ]
}

/**
 * Opens an action sheet, unless it has no rows.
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
  /** Where some rows have an icon, the labels of the others stand below theirs. */
  const cssClass = rows.some(({ icon }) => icon) ? 'indented' : ''
  const chosen = await present<Action>(answer =>
    actionSheetController.create({
      htmlAttributes: { 'aria-label': t('Actions') },
      buttons: [
        ...rows.map(row => ({
          text: t(row.text),
          icon: row.icon,
          cssClass: row.icon ? '' : cssClass,
          role: row.destructive ? 'destructive' : row.chosen ? 'selected' : undefined,
          handler: () => answer(row),
        })),
        { text: t('Cancel'), role: 'cancel', cssClass },
      ],
    }),
  )
  await chosen?.run()
}

/** A component that can be shown over the screen. It calls its prop `close` with the answer. */
export type Closable<P = object> = abstract new (...args: any) => { $props: P & { close?: (result?: any) => void } }
type Props<C> = C extends abstract new (...args: any) => { $props: infer P } ? P : never
type Result<C> = Props<C> extends { close: (result?: infer R) => void } ? (unknown extends R ? void : R) : never

/**
 * Opens a component over the screen and answers what it closes with. Its file is loaded now. A second tap meanwhile
 * doesn't open it twice.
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
  let close = (_result?: Result<C>) => {}
  const mayClose = async (result?: Result<C>) => {
    if (result !== undefined) dropEntered(appWindow)
    else if (!(await confirmLeave(appWindow))) return
    // Perhaps a link has led away meanwhile: then it doesn't open again.
    appWindow.isClosed = true
    close(result)
  }
  const appWindow = makeWindow({ ...props, close: mayClose }, kind === 'sheet')
  const open = () =>
    present<Result<C>>(async answer => {
      close = answer
      // Those that open again do so in their order, whichever file would come first.
      const component = appWindow.component ?? ((await load()).default as unknown as Component)
      if (!appWindow.component && isShown(component)) return
      appWindow.component = component
      if (kind === 'sheet') $modal.clearToast()
      const modal = await modalController.create({
        component: makePlace(appWindow) as never,
        cssClass: `modal-${kind}`,
        canDismiss: async (_data, role) => role !== 'backdrop' || confirmLeave(appWindow),
      })
      // The kit has a setting for this, but with that the back key wouldn't close it either.
      if (kind === 'popup') modal.addEventListener('ionBackdropTap', event => event.stopPropagation(), true)
      return modal
    })
  try {
    return await showWindow(appWindow, open)
  } catch (error) {
    console.error(error)
    void $modal.alert(t('Can not load data from server'))
  }
}
