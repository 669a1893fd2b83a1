import { createEvent } from '@/global/events'

// What the app's first screen needs to know about transfers. `transfer.ts` runs them, and loads with the first one.

/** The text of the overlay that `module/core` shows over the screen during a transfer. Undefined hides the overlay. */
export const transferText = createEvent<string | undefined>()

export const runningTransfers = new Set<AbortController>()

export const cancelTransfers = (): void => runningTransfers.forEach(controller => controller.abort())
