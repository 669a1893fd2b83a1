import { isSet, readText } from '@/global/request/values'
import { unescapeHTML } from '@/global/text/markup'

/** If the member has only typed the address, there is no position. */
export interface Place {
  address: string
  lat?: number
  long?: number
}

/** The package `location` sets `pick`, which lets the member look for a place. Without it they type the address. */
export const placePicker: { pick?: (title: string, place?: Place) => Promise<Place | undefined> } = {}

/** Turns a place into the fields that the site expects. In some requests the address is named `sLocation`. */
export const toPlaceFields = (place?: Place, address = 'sLocationAddress'): object =>
  place ? { [address]: place.address, sLat: place.lat, sLong: place.long } : {}

const toDegrees = (value: unknown) => {
  const degrees = parseFloat(readText(value))
  return Number.isFinite(degrees) ? degrees : undefined
}

/** Reads the place of an item. An address of "0" means that there is none. */
export const readPlace = (address: unknown, lat: unknown, long: unknown): Place | undefined =>
  isSet(address) ? { address: unescapeHTML(address), lat: toDegrees(lat), long: toDegrees(long) } : undefined
