import { createEvent } from '@/global/events'

/**
 * The site has taken what a screen sent after it was left: whoever misses it in a list would write it again. With the time
 * of its sending, only lists that were opened since then may miss it.
 */
export const savedLate = createEvent<number | void>()
