import { type Component, defineComponent, h, onUnmounted, provide, shallowReactive, Teleport, watch } from 'vue'
import { visibleDataOutdated, getDataVersion, isOutdated } from '@/global/request/changes'
import { type WindowName, windowKey } from '@/global/visit/entered'
import { getOpenVisit, visits } from '@/global/visit/while-open'

/*
 * A window is a component that is shown over a screen, such as a form in a card. It belongs to that screen: if a link in
 * the window leads to another screen, the window is open again when the member comes back, with all that they had entered.
 *
 * So the screen itself renders the window, and keeps it alive together with the rest of the screen: `renderWindows`. It
 * renders into an element that `openModal` has put into an Ionic modal. A link closes that modal. When the member comes
 * back, the element is put into a new one.
 */

export interface AppWindow extends WindowName {
  id: number
  /** The visit of the screen that the window belongs to. */
  visit: number
  /** Undefined until the window first opens. */
  component?: Component
  props: object
  /** The element into which the screen renders the component. */
  element: HTMLElement
  /** It was closed and doesn't open again, but may still be fading out. */
  isClosed: boolean
}

let lastId = 0
const windows = shallowReactive(new Set<AppWindow>())

const Content = defineComponent({
  props: ['appWindow'],
  setup({ appWindow }: { appWindow: AppWindow }) {
    provide(windowKey, appWindow)
    const versionAtOpening = getDataVersion()
    onUnmounted(() => {
      const hasChangedData = isOutdated(versionAtOpening)
      if (hasChangedData) visibleDataOutdated.emit()
    })
    return () => h(appWindow.component!, appWindow.props)
  },
})

/** Renders the windows of a screen. The component that renders the screen calls this, with the screen's visit. */
export const renderWindows = (visit: number) =>
  [...windows]
    .filter(appWindow => appWindow.visit === visit && appWindow.component)
    .map(appWindow => h(Teleport, { key: appWindow.id, to: appWindow.element }, h(Content, { appWindow })))

export const isWindowOpen = (component: Component): boolean =>
  [...windows].some(
    appWindow => appWindow.component === component && appWindow.visit === getOpenVisit() && !appWindow.isClosed,
  )

const isItem = (value: any): boolean => !!value?.getId?.()

/**
 * Reduces a window's props to what identifies them, as a replacer for `JSON.stringify`. An item is represented by its type
 * and id, because its other fields may change. Any other object of a class, such as a controller, is represented by the
 * items that it holds. The settings of a form are represented by its data, because an update of the app may change the rest.
 */
function toIdentity(_name: string, value: any): unknown {
  if (isItem(value)) return value.cacheKey()
  const isFormSettings = !!value?.fields
  if (isFormSettings) return value.data
  const isClassObject = value && typeof value === 'object' && ![Object, Array].includes(value.constructor)
  return isClassObject ? Object.values(value).filter(isItem) : value
}

export function addWindow(props: object): AppWindow {
  // Computed here and not in `getName`, because the member may have changed something in the props by then.
  const propsKey = JSON.stringify(props, toIdentity)
  const element = document.createElement('div')
  element.className = 'ion-page'
  const appWindow = shallowReactive<AppWindow>({
    id: ++lastId,
    visit: getOpenVisit(),
    props,
    element,
    isClosed: false,
    getName() {
      // Vue's compiler sets `__name` to the name of the component's file.
      const { __name, name } = this.component as { __name?: string; name?: string }
      return `${__name ?? name} ${propsKey}`
    },
  })
  windows.add(appWindow)
  return appWindow
}

/**
 * To be called when the Ionic modal around a window has closed. Returns true if the window must open again, because a link
 * had led to another screen, and the member is back now.
 */
export async function waitForReturn(appWindow: AppWindow): Promise<boolean> {
  const isScreenOpen = () => getOpenVisit() === appWindow.visit
  // The member has closed the window. Or a link has led to another tab of the page under it, which is still the same visit.
  if (isScreenOpen()) return false
  const canReopen = () => visits.value.includes(appWindow.visit) && !appWindow.isClosed
  const waitForNavigation = () => new Promise(done => watch(visits, done, { once: true, flush: 'sync' }))
  while (canReopen() && !isScreenOpen()) await waitForNavigation()
  return canReopen()
}

/** Removes a window from its screen, once it has faded out. */
export async function removeWindow(appWindow: AppWindow): Promise<void> {
  appWindow.isClosed = true
  const modal = appWindow.element.closest('ion-modal')
  if (modal?.isConnected) await modal.onDidDismiss()
  windows.delete(appWindow)
}
