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
import { getVersion, isOutdated } from '@/global/request/changes'
import { type WindowName, windowKey } from '@/global/visit/entered'
import { visits, windowClosed } from '@/global/visit/while-open'

/*
 * A window is a component that lies over a screen, such as a form in a card. It belongs to that screen: it's kept with
 * it, and is there again when the member comes back. The kit's own windows know of no screens. So both work together:
 *
 * 1. `openModal` lets the kit open a window that holds nothing but a `makePlace`, which tells where on the page it is.
 * 2. The screen draws the component there: `drawWindows`.
 * 3. A link leads away, and the kit's window is gone. The screen keeps the component as it is.
 * 4. The member comes back. The kit opens a new window, and the component moves there.
 * 5. They close it. The component goes once the kit's window has faded away.
 */

interface Window extends WindowName {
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
const windows = shallowReactive(new Set<Window>())

const Content = defineComponent({
  props: ['window'],
  setup({ window }: { window: Window }) {
    provide(windowKey, window)
    const version = getVersion()
    onUnmounted(() => void (isOutdated(version) && windowClosed.emit()))
    // A screen reader tells the title of what opens.
    watchPostEffect(() => {
      const frame = window.place?.closest('ion-modal')?.shadowRoot?.querySelector('[role=dialog]')
      if (frame) frame.ariaLabel = window.place!.querySelector(':is(h1, h2):not(:empty)')?.textContent ?? null
    })
    return () => h(window.component!, window.props)
  },
})

/** To be called by the component that draws the screen of this visit. */
export const drawWindows = (visit: number) =>
  [...windows].flatMap(window =>
    window.visit === visit && window.place
      ? h(Teleport, { key: window.id, to: window.place }, h(Content, { window }))
      : [],
  )

/** An empty component for the kit's window, which finds out where that is. */
export const makePlace = (window: Window) =>
  defineComponent({
    setup() {
      const { proxy } = getCurrentInstance()!
      onMounted(() => void (window.place = proxy!.$el.parentElement))
      onUnmounted(() => void (window.isClosed && windows.delete(window)))
      return () => ''
    },
  })

export const isShown = (component: Component): boolean =>
  [...windows].some(window => window.component === component && window.visit === visits.value[0] && !window.isClosed)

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

export function makeWindow(props: object, isSheet: boolean): Window {
  // Before the member changes any of it.
  const about = nameAll(props)
  return shallowReactive<Window>({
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
  window: Window,
  open: () => Promise<Answer | undefined>,
): Promise<Answer | undefined> {
  windows.add(window)
  try {
    for (;;) {
      const before = visits.value
      const answer = await open()
      const isLeft = visits.value !== before
      if (answer !== undefined || !isLeft || !(await isReturnedTo(window))) return answer
    }
  } finally {
    window.isClosed = true
    if (!window.place?.isConnected) windows.delete(window)
  }
}

/** Ends when the member is back on its screen, or never will be. */
async function isReturnedTo(window: Window): Promise<boolean> {
  const isKept = () => visits.value.includes(window.visit) && !window.isSheet && !window.isClosed
  while (isKept() && visits.value[0] !== window.visit)
    await new Promise(done => watch(visits, done, { once: true, flush: 'sync' }))
  return isKept()
}
