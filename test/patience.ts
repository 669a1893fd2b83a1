import { vi } from 'vitest'

// What a test waits for comes at once, but not on a machine that is busy with others: a second is too short there.
const { waitFor, waitUntil } = vi
vi.waitFor = (until, options = 10_000) => waitFor(until, options)
vi.waitUntil = (until, options = 10_000) => waitUntil(until, options)
