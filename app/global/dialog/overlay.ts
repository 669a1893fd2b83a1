import type { Component } from 'vue'
import { isNavigationFailure, NavigationFailureType } from 'vue-router'
import { actionSheetController, modalController } from '@ionic/vue'
import { t } from '@/global/language/language'
import { router } from '@/global/navigation/router'

/** What a row of an action sheet says and does. */
export interface Action {
  text: string
  run: () => unknown
  /** False leaves the row out. */
  show?: unknown
  /** The one row that is set apart. */
  destructive?: boolean
}

/** Rows with a condition need it to hold: a flag that the site left out means no. */
export const getShown = <A extends Action>(actions: A[]): A[] =>
  actions.filter(action => !('show' in action) || action.show)

/** Everything that is open over a screen goes when the screen does. */
const opened = new Set<{ dismiss: () => Promise<boolean> }>()

router.afterEach((_to, _from, failure) => {
  if (!isNavigationFailure(failure, NavigationFailureType.aborted)) closeOverlays()
})

export function closeOverlays(): void {
  for (const overlay of opened) void overlay.dismiss()
}

/**
 * Opens an action sheet from a table; one without rows doesn't open.
 *
 *     openSheet([
 *       { text: 'Edit', run: vm.edit, show: item.canEdit() },
 *       { text: 'Delete', run: vm.remove, destructive: true },
 *     ])
 */
export async function openSheet(actions: Action[], header?: string): Promise<void> {
  const shown = getShown(actions)
  if (!shown.length) return
  const last = shown.filter(action => action.destructive).at(-1)
  const rows = [...shown.filter(action => !action.destructive), ...(last ? [last] : [])]
  const sheet = await actionSheetController.create({
    header: header && t(header),
    buttons: [
      ...rows.map((action, i) => ({
        text: t(action.text),
        role: action.destructive ? 'destructive' : undefined,
        data: i,
      })),
      { text: t('Cancel'), role: 'cancel' },
    ],
  })
  const { data } = await present<number>(sheet)
  if (data !== undefined) await rows[data]?.run()
}

/** What `openModal` holds open. */
const components = new Set<Component>()

/**
 * Opens a component over the screen and answers what it closes with. The component gets a prop `close`. A second tap
 * doesn't open it twice.
 *
 * - page: covers the screen
 * - sheet: comes up from below, as high as its content
 * - popup: a small card in the middle; a tap beside it doesn't close it, for it may hold what was typed
 */
export async function openModal<Result = void>(
  component: Component,
  props: Record<string, unknown> = {},
  kind: 'page' | 'sheet' | 'popup' = 'page',
): Promise<Result | undefined> {
  if (components.has(component)) return
  components.add(component)
  try {
    const modal = await modalController.create({
      component: component as never,
      componentProps: { ...props, close: (result?: Result) => modal.dismiss(result) },
      cssClass: `modal-${kind}`,
    })
    // Without the kit's own setting for this, so that the back key still closes it.
    if (kind === 'popup') modal.addEventListener('ionBackdropTap', event => event.stopPropagation(), true)
    return (await present<Result>(modal)).data
  } finally {
    components.delete(component)
  }
}

interface Overlay {
  present: () => Promise<void>
  dismiss: () => Promise<boolean>
  onDidDismiss: <T>() => Promise<{ data?: T; role?: string }>
}

async function present<Result>(overlay: Overlay) {
  opened.add(overlay)
  await overlay.present()
  const result = await overlay.onDidDismiss<Result>()
  opened.delete(overlay)
  return result
}
