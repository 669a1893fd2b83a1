import { isSet, readText } from '@/global/request/values'
import { unescapeHTML } from '@/global/text/markup'

/** A place has no position if the member has only typed its address. */
export interface Place {
  address: string
  lat?: number
  long?: number
}

/** The package `location` sets `pick`, which opens a search for places. Without that package, members type the address. */
export const placePicker: { pick?: (title: string, place?: Place) => Promise<Place | undefined> } = {}

/** Returns the fields that describe a place in a request. In some requests the address is named `sLocation`. */
export const toPlaceFields = (place?: Place, addressField = 'sLocationAddress'): object =>
  place ? { [addressField]: place.address, sLat: place.lat, sLong: place.long } : {}

const parseCoordinate = (value: unknown) => {
  const degrees = parseFloat(readText(value))
  return Number.isFinite(degrees) ? degrees : undefined
}

/** Returns the place of an item. The address "0" means that it has none. */
export const readPlace = (address: unknown, lat: unknown, long: unknown): Place | undefined =>
  isSet(address)
    ? { address: unescapeHTML(address), lat: parseCoordinate(lat), long: parseCoordinate(long) }
    : undefined
