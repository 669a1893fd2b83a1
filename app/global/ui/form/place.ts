import { readText } from '@/global/base/values'
import { unescapeHTML } from '@/global/text/markup'

/** Where something is. One that was only typed has no position. */
export interface Place {
  address: string
  lat?: number
  long?: number
}

/** Lets the member pick a place, by its address. As long as nobody has set it, an address is typed. */
export const placePicker: { pick?: (title: string, place?: Place) => Promise<Place | undefined> } = {}

/** As the site takes a place; without one nothing is sent. Some of its forms name the address `sLocation`. */
export const sendPlace = (place?: Place, address = 'sLocationAddress'): object =>
  place ? { [address]: place.address, sLat: place.lat, sLong: place.long } : {}

/** The place that the site has kept of an item. */
export function readPlace(address: unknown, lat: unknown, long: unknown): Place | undefined {
  const read = (part: unknown) => parseFloat(readText(part)) || undefined
  const text = unescapeHTML(address)
  return text ? { address: text, lat: read(lat), long: read(long) } : undefined
}
