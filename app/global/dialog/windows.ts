import {
  type Component,
  defineComponent,
  getCurrentInstance,
  h,
  onMounted,
  onUnmounted,
  provide,
  shallowReactive,
  Teleport,
  watch,
  watchPostEffect,
} from 'vue'
import { getDataVersion, isOutdated } from '@/global/request/changes'
import { type WindowName, windowKey } from '@/global/visit/entered'
import { visits, windowClosed } from '@/global/visit/while-open'

/*
 * A window is a component that is shown over a screen, such as a form in a card. It belongs to that screen: if a link in
 * the window leads to another screen, the window is open again when the member comes back, with all that they had
 * entered. An Ionic modal can't do that, so it's only the frame, and the screen renders the component into it:
 *
 * 1. `openModal` opens an Ionic modal. It holds only an empty component, which records the modal's element.
 * 2. The screen renders the window's component into that element: `renderWindows`.
 * 3. A link leads to another screen, and the modal closes. The first screen keeps the component with its state.
 * 4. The member comes back. A new modal opens, and the component moves there.
 * 5. The member closes the window. The component is removed once the modal has faded out.
 */

interface AppWindow extends WindowName {
  id: number
  /** The visit of the screen that the window belongs to. */
  visit: number
  component?: Component
  props: object
  /** A sheet doesn't open again when the member comes back to its screen: it has usually served its purpose by then. */
  isSheet: boolean
  /** The modal's element, into which the component is rendered. */
  container?: Element
  /** It was closed and doesn't open again, but may still be fading out. */
  isClosed?: boolean
}

let lastId = 0
const windows = shallowReactive(new Set<AppWindow>())

const Content = defineComponent({
  props: ['appWindow'],
  setup({ appWindow }: { appWindow: AppWindow }) {
    provide(windowKey, appWindow)
    const versionAtOpening = getDataVersion()
    onUnmounted(() => {
      if (isOutdated(versionAtOpening)) windowClosed.emit()
    })
    // Labels the dialog with its title, which screen readers announce when it opens.
    watchPostEffect(() => {
      const frame = appWindow.container?.closest('ion-modal')?.shadowRoot?.querySelector('[role=dialog]')
      if (frame) frame.ariaLabel = appWindow.container!.querySelector(':is(h1, h2):not(:empty)')?.textContent ?? null
    })
    return () => h(appWindow.component!, appWindow.props)
  },
})

/** Renders the open windows of a screen. The component that renders the screen calls this, with the screen's visit. */
export const renderWindows = (visit: number) =>
  [...windows].flatMap(appWindow =>
    appWindow.visit === visit && appWindow.container
      ? h(Teleport, { key: appWindow.id, to: appWindow.container }, h(Content, { appWindow }))
      : [],
  )

/**
 * Returns the empty component with which an Ionic modal is opened. It makes the modal's element the `container`, into which
 * the screen renders the window.
 */
export const makeWindowHost = (appWindow: AppWindow) =>
  defineComponent({
    setup() {
      const { proxy } = getCurrentInstance()!
      onMounted(() => void (appWindow.container = proxy!.$el.parentElement))
      // The modal has faded out.
      onUnmounted(() => {
        if (appWindow.isClosed) windows.delete(appWindow)
      })
      return () => ''
    },
  })

export const isWindowOpen = (component: Component): boolean =>
  [...windows].some(
    appWindow => appWindow.component === component && appWindow.visit === visits.value[0] && !appWindow.isClosed,
  )

const isItem = (value: any): boolean => !!value?.getId?.()

/**
 * Reduces a window's props to what stays the same while their content changes. An item is represented by its type and id,
 * and any other object of a class, such as a controller, by the items that it holds.
 */
function identify(value: any): unknown {
  if (isItem(value)) return value.cacheKey()
  if (!value || typeof value !== 'object') return value
  if (Array.isArray(value)) return value.map(identify)
  const isClassObject = value.constructor !== Object
  if (isClassObject) return Object.values(value).filter(isItem).map(identify)
  return Object.fromEntries(Object.entries(value).map(([name, part]) => [name, identify(part)]))
}

export function makeWindowState(props: object, isSheet: boolean): AppWindow {
  // Computed here and not in `getName`, because the member may have changed something in the props by then.
  const propsKey = JSON.stringify(identify(props))
  return shallowReactive<AppWindow>({
    id: ++lastId,
    visit: visits.value[0]!,
    props,
    isSheet,
    getName() {
      const { __name, name } = this.component as { __name?: string; name?: string }
      return `${__name ?? name} ${propsKey}`
    },
  })
}

/**
 * Keeps a window open until the member closes it, and returns its result. `open` opens the Ionic modal and waits until it
 * closes. If a link to another screen has closed the modal, this opens it again when the member comes back.
 */
export async function keepWindowOpen<Answer>(
  appWindow: AppWindow,
  open: () => Promise<Answer | undefined>,
): Promise<Answer | undefined> {
  windows.add(appWindow)
  try {
    for (;;) {
      // Watched and not compared afterwards: the member may have left and come back while the window was loading.
      let hasLeftScreen = false
      const noticeLeaving = ([openVisit]: number[]) => void (hasLeftScreen ||= openVisit !== appWindow.visit)
      const stopWatching = watch(visits, noticeLeaving, { flush: 'sync' })
      const answer = await open().finally(stopWatching)
      if (answer !== undefined || !hasLeftScreen) return answer
      const isBack = await waitForReturn(appWindow)
      if (!isBack) return
    }
  } finally {
    appWindow.isClosed = true
    // If the modal is still fading out, `makeWindowHost` removes the window after that.
    if (!appWindow.container?.isConnected) windows.delete(appWindow)
  }
}

/** Returns true once the member is back on the window's screen, or false if the window won't open again. */
async function waitForReturn(appWindow: AppWindow): Promise<boolean> {
  const canReopen = () => visits.value.includes(appWindow.visit) && !appWindow.isSheet && !appWindow.isClosed
  while (canReopen() && visits.value[0] !== appWindow.visit)
    await new Promise(done => watch(visits, done, { once: true, flush: 'sync' }))
  return canReopen()
}
