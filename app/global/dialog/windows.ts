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
 * A window is a component that lies over a screen, such as a form in a card. It belongs to that screen: it's kept with
 * it, and is there again when the member comes back. The kit's own windows know of no screens. So both work together:
 *
 * 1. `openModal` lets the kit open a window that holds nothing but a `makePlace`, which tells where on the page it is.
 * 2. The screen draws the component there: `renderWindows`.
 * 3. A link leads away, and the kit's window is gone. The screen keeps the component as it is.
 * 4. The member comes back. The kit opens a new window, and the component moves there.
 * 5. They close it. The component goes once the kit's window has faded away.
 */

interface AppWindow extends WindowName {
  id: number
  visit: number
  component?: Component
  props: object
  /** It doesn't open again: a sheet of choices has served by then. */
  isSheet: boolean
  /** Where the kit's window is on the page. */
  place?: Element
  /** It was closed, and is only fading away. */
  isClosed?: boolean
}

let count = 0
const windows = shallowReactive(new Set<AppWindow>())

const Content = defineComponent({
  props: ['appWindow'],
  setup({ appWindow }: { appWindow: AppWindow }) {
    provide(windowKey, appWindow)
    const version = getDataVersion()
    onUnmounted(() => void (isOutdated(version) && windowClosed.emit()))
    // A screen reader tells the title of what opens.
    watchPostEffect(() => {
      const frame = appWindow.place?.closest('ion-modal')?.shadowRoot?.querySelector('[role=dialog]')
      if (frame) frame.ariaLabel = appWindow.place!.querySelector(':is(h1, h2):not(:empty)')?.textContent ?? null
    })
    return () => h(appWindow.component!, appWindow.props)
  },
})

/** To be called by the component that draws the screen of this visit. */
export const renderWindows = (visit: number) =>
  [...windows].flatMap(appWindow =>
    appWindow.visit === visit && appWindow.place
      ? h(Teleport, { key: appWindow.id, to: appWindow.place }, h(Content, { appWindow }))
      : [],
  )

/** An empty component for the kit's window, which finds out where that is. */
export const makePlace = (appWindow: AppWindow) =>
  defineComponent({
    setup() {
      const { proxy } = getCurrentInstance()!
      onMounted(() => void (appWindow.place = proxy!.$el.parentElement))
      onUnmounted(() => void (appWindow.isClosed && windows.delete(appWindow)))
      return () => ''
    },
  })

export const isShown = (component: Component): boolean =>
  [...windows].some(
    appWindow => appWindow.component === component && appWindow.visit === visits.value[0] && !appWindow.isClosed,
  )

const nameItem = (value: any): string | undefined => (value?.getId?.() ? value.cacheKey() : undefined)

/**
 * All that a window is opened with, in words. An item counts by its type and id, since the rest of it changes, and what
 * else acts in the app by the items that it holds.
 */
const nameAll = (props: object): string =>
  JSON.stringify(props, function (this: Record<string, any>, name, part) {
    const value = this[name]
    const isPlain = !value || typeof value !== 'object' || [Object, Array].includes(value.constructor)
    return nameItem(value) ?? (isPlain ? part : Object.values(value).flatMap(held => nameItem(held) ?? []))
  })

export function makeWindow(props: object, isSheet: boolean): AppWindow {
  // Before the member changes any of it.
  const about = nameAll(props)
  return shallowReactive<AppWindow>({
    id: ++count,
    visit: visits.value[0]!,
    props,
    isSheet,
    getName() {
      const { name, __name = name } = this.component as { name?: string; __name?: string }
      return `${__name} ${about}`
    },
  })
}

/**
 * Shows it with `open`, which opens the kit's window and ends when that is closed. If a link has closed it, it's opened
 * again when the member comes back.
 */
export async function showWindow<Answer>(
  appWindow: AppWindow,
  open: () => Promise<Answer | undefined>,
): Promise<Answer | undefined> {
  windows.add(appWindow)
  try {
    for (;;) {
      const before = visits.value
      const answer = await open()
      const isLeft = visits.value !== before
      if (answer !== undefined || !isLeft || !(await isReturnedTo(appWindow))) return answer
    }
  } finally {
    appWindow.isClosed = true
    if (!appWindow.place?.isConnected) windows.delete(appWindow)
  }
}

/** Ends when the member is back on its screen, or never will be. */
async function isReturnedTo(appWindow: AppWindow): Promise<boolean> {
  const isKept = () => visits.value.includes(appWindow.visit) && !appWindow.isSheet && !appWindow.isClosed
  while (isKept() && visits.value[0] !== appWindow.visit)
    await new Promise(done => watch(visits, done, { once: true, flush: 'sync' }))
  return isKept()
}
