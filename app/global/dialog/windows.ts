import { type Component, defineComponent, h, provide, shallowReactive, Teleport, watch, watchPostEffect } from 'vue'
import { hasEntered, windowKey } from '@/global/base/entered'
import { visits } from '@/global/base/while-open'

/**
 * A component that lies over a screen. It's drawn as a part of that screen, inside an empty window of the kit. So it's
 * kept with the screen, and opens again when the member comes back. Only a sheet of choices doesn't: it has served.
 */
export interface Window {
  id: number
  visit: number
  component?: Component
  props: object
  /** It opens again only if something was entered in it. */
  isSheet: boolean
  /** The kit's window. */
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
    mounted() {
      window.place = this.$el.parentElement
    },
    unmounted() {
      if (window.isClosed) windows.delete(window)
    },
    render: () => '',
  })

export const isShown = (component: Component): boolean =>
  [...windows].some(window => window.component === component && window.visit === visits.value[0] && !window.isClosed)

export const makeWindow = (props: object, isSheet: boolean): Window =>
  shallowReactive<Window>({ id: ++count, visit: visits.value[0]!, props, isSheet })

/**
 * Shows it with `open`, which ends when it's closed. If a link has closed it, it's opened again when the member comes
 * back.
 */
export async function showWindow<Answer>(
  window: Window,
  open: () => Promise<Answer | undefined>,
): Promise<Answer | undefined> {
  windows.add(window)
  let opened: number[]
  let answer: Answer | undefined
  try {
    do {
      opened = visits.value
      answer = await open()
    } while (answer === undefined && (await comesBack(window, opened)))
    return answer
  } finally {
    window.isClosed = true
    if (!window.place?.isConnected) windows.delete(window)
  }
}

/**
 * Waits until the member is back on its screen. Answers false at once if they have closed it.
 */
async function comesBack(window: Window, opened: number[]): Promise<boolean> {
  const staysOpen = () => !window.isSheet || hasEntered(window)
  const isLeft = () => visits.value !== opened && visits.value.includes(window.visit) && staysOpen()
  while (isLeft() && visits.value[0] !== window.visit)
    await new Promise(done => watch(visits, done, { once: true, flush: 'sync' }))
  return isLeft()
}
