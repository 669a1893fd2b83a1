import { createEvent } from '@/global/events'

/** The site has taken what a form sent after the form was left: whoever misses it in a list would write it again. */
export const savedLate = createEvent()
