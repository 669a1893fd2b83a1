import { createEvent } from '@/global/events'

/** The data of a push notification. `sType` names the screen, and the other fields hold its ids. */
export type Push = Record<string, any>

/** Emitted when a push arrives while the app is open, and when the member taps one that had arrived before. */
export const newPush = createEvent<Push>()
