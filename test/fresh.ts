import { vi } from 'vitest'

// One page serves many files, each of which starts an app of its own in it.
vi.resetModules()
localStorage.clear()
document.body.replaceChildren()

// Nothing is drawn here.
document.elementFromPoint = () => null
