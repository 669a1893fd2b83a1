import { createEvent } from '@/global/events'

/** Emitted with a picture's address when the member taps it in a text, to see it larger. */
export const pictureTapped = createEvent<string>()
