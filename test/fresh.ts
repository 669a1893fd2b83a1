import { afterAll, vi } from 'vitest'

// One page serves many files, each of which starts an app of its own in it.
vi.resetModules()
localStorage.clear()
document.body.replaceChildren()

// Nothing is drawn here.
document.elementFromPoint = () => null

// What this app is still loading must not become a part of the next one.
afterAll(() => vi.dynamicImportSettled())
