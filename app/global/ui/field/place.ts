import { isSet, readText } from '@/global/base/item/values'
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

const toDegrees = (value: unknown) => {
  const degrees = parseFloat(readText(value))
  return Number.isFinite(degrees) ? degrees : undefined
}

/** The place that the site has kept of an item. An address of "0" stands for none. */
export const readPlace = (address: unknown, lat: unknown, long: unknown): Place | undefined =>
  isSet(address) ? { address: unescapeHTML(address), lat: toDegrees(lat), long: toDegrees(long) } : undefined
