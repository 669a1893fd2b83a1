import { afterAll, vi } from 'vitest'

// One page serves many files, each of which starts an app of its own in it.
vi.resetModules()
localStorage.clear()
document.body.replaceChildren()

// Nothing is drawn here, so nothing ever comes in sight, or grows.
document.elementFromPoint = () => null
globalThis.IntersectionObserver = globalThis.ResizeObserver = class {
  observe() {}
  unobserve() {}
  disconnect() {}
} as never

afterAll(async () => {
  // What this app is still loading must not become a part of the next one, and neither must what its tests put in the
  // place of the browser's own.
  await vi.dynamicImportSettled()
  // It would read again later what got lost, out of the site of another test.
  const { device } = await import('@/global/device/state')
  device.isOnline = false
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})
