import { createEvent } from '@/global/events'

/** The member would like to see a picture in a text larger: that at this address. */
export const pictureTapped = createEvent<string>()
