/** Where something is. One that was only typed has no position. */
export interface Place {
  address: string
  lat?: number
  long?: number
}

/** Lets the member pick a place. As long as nobody has set it, an address is typed. */
export const placePicker: { pick?: (title: string, place?: Place) => Promise<Place | undefined> } = {}
