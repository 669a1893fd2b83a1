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

// Only a test's stand-in answers. What asks without one would ask a server of this machine, and could fail after the tests.
globalThis.fetch = async () => {
  throw new TypeError('Nothing answers here')
}

// Such as its router, which would lead the next one back from an address that it doesn't know.
const listening: (() => void)[] = []
for (const target of [window, document]) {
  const { addEventListener } = target
  target.addEventListener = (...args: Parameters<typeof addEventListener>) => {
    addEventListener.apply(target, args)
    listening.push(() => target.removeEventListener(args[0], args[1]!, args[2]))
  }
  listening.push(() => (target.addEventListener = addEventListener))
}

afterAll(async () => {
  // What this app is still loading must not become a part of the next one, and neither must what its tests put in the
  // place of the browser's own.
  await vi.dynamicImportSettled()
  for (const end of listening) end()
  // It would read again later what got lost, out of the site of another test.
  const { device } = await import('@/global/device/state')
  device.isOnline = false
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})
