import { afterAll, vi } from 'vitest'

// Test files share one jsdom page, because it's slow to start. This cleans up before each file, which loads the app anew.
vi.resetModules()
localStorage.clear()
document.body.replaceChildren()

// jsdom has no layout, so observers never report that an element has become visible or changed its size.
document.elementFromPoint = () => null
globalThis.IntersectionObserver = globalThis.ResizeObserver = class {
  observe() {}
  unobserve() {}
  disconnect() {}
} as never

// Requests fail at once, unless a test calls `mockSite`. Real ones would go to a server on this machine, and could fail
// after the test.
globalThis.fetch = async () => {
  throw new TypeError('Nothing answers here')
}

// Collects the app's event listeners, in order to remove them before the next test file loads its own app. Otherwise the old
// router, for example, would navigate away from addresses that it doesn't know.
const removeListeners: (() => void)[] = []
for (const target of [window, document]) {
  const { addEventListener } = target
  target.addEventListener = (...args: Parameters<typeof addEventListener>) => {
    addEventListener.apply(target, args)
    removeListeners.push(() => target.removeEventListener(args[0], args[1]!, args[2]))
  }
  removeListeners.push(() => (target.addEventListener = addEventListener))
}

afterAll(async () => {
  // Modules that this app is still loading must not become part of the next app.
  await vi.dynamicImportSettled()
  for (const remove of removeListeners) remove()
  // Otherwise the app could still repeat failed requests, which would reach the site of the next test, or store a text that a
  // test has left unfinished.
  const { stopApp } = await import('../site/testing.ts')
  await stopApp()
  // Mocks must not stay for the next test file.
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})
