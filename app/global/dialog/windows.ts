import { type Component, defineComponent, h, provide, shallowReactive, Teleport, watch } from 'vue'
import { hasEntered, windowKey } from '@/global/base/entered'
import { visits } from '@/global/base/while-open'

/**
 * What lies over a screen is a part of that screen: it's drawn with it, and comes back with it if something was entered
 * there. The kit's own windows only lend it a place.
 */
export interface Window {
  id: number
  visit: number
  component?: Component
  props: object
  place?: Element
  isOver?: boolean
}

let count = 0
const windows = shallowReactive(new Set<Window>())

const Content = defineComponent({
  props: ['window'],
  setup({ window }: { window: Window }) {
    provide(windowKey, window)
    return () => h(window.component!, window.props)
  },
})

/** What lies over a screen, for whatever draws that. */
export const drawWindows = (visit: number) =>
  [...windows].flatMap(window =>
    window.visit === visit && window.place
      ? h(Teleport, { key: window.id, to: window.place }, h(Content, { window }))
      : [],
  )

/** Stands in the kit's window, and tells where that is. */
export const makePlace = (window: Window) =>
  defineComponent({
    mounted() {
      window.place = this.$el.parentElement
    },
    unmounted() {
      if (window.isOver) windows.delete(window)
    },
    render: () => '',
  })

export const isShown = (component: Component): boolean =>
  [...windows].some(window => window.component === component && window.visit === visits.value[0] && !window.isOver)

export const makeWindow = (props: object): Window =>
  shallowReactive<Window>({ id: ++count, visit: visits.value[0]!, props })

/** `open` shows it until it's closed. After a link has led away, that is once more when one comes back to its screen. */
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
    window.isOver = true
    if (!window.place?.isConnected) windows.delete(window)
  }
}

/** Waits for the way back to its screen. False: the member has closed it, or there is nothing left to come back for. */
async function comesBack(window: Window, opened: number[]): Promise<boolean> {
  const isLeft = () => visits.value !== opened && visits.value.includes(window.visit) && hasEntered(window)
  while (isLeft() && visits.value[0] !== window.visit)
    await new Promise(done => watch(visits, done, { once: true, flush: 'sync' }))
  return isLeft()
}
