import { Capacitor } from '@capacitor/core'
import type { Query } from '@/global/base/list/paging'
import { t } from '@/global/language/language'
import { fetchForeign, type HttpSettings } from '@/global/request/http2'
import { Refusal } from '@/global/request/reply'
import { $site, buildQueryString } from '@/settings/site'

/** A point on the map, in degrees. */
export interface Point {
  lat: number
  lng: number
}

// Browsers aren't allowed to request places from Google, so in a browser the stand-in for the site takes the requests.
const service = (Capacitor.isNativePlatform() ? 'https://maps.googleapis.com/' : $site.siteUrl) + 'maps/api/'

/** The service accepts the token for a next page only after a while. Until then, the app asks again after this pause. */
const TOKEN_DELAY = 1000
const MAX_RETRIES = 3

/**
 * Asks the map service for places, one page at a time. `search` is "nearbysearch" for the places around a `location`,
 * or "textsearch" for those that match a text. The reply's `next_page_token` is the `pagetoken` of the next page.
 */
export async function findPlaces(
  search: string,
  query: Query,
  settings?: HttpSettings,
): Promise<{ results: object[] }> {
  // Undefined for the first page, so that the request has no token.
  const pagetoken = query.pagetoken || undefined
  const data = { key: $site.googleApiKey, sensor: true, ...query, pagetoken }
  const url = `${service}place/${search}/json?${buildQueryString(data)}`
  let reply = await fetchForeign(url, settings)
  const isTokenTooNew = () => !!pagetoken && reply?.status === 'INVALID_REQUEST'
  for (let retries = 0; retries < MAX_RETRIES && isTokenTooNew(); retries++) {
    await new Promise(done => setTimeout(done, TOKEN_DELAY))
    reply = await fetchForeign(url, settings)
  }
  const { results, status = 'OK' } = reply ?? {}
  if (!Array.isArray(results) || !['OK', 'ZERO_RESULTS'].includes(status)) {
    console.warn(status, reply?.error_message)
    throw new Refusal(t('Can not load data from server'))
  }
  return reply
}

/** Returns the address of a picture: a map with a marker in its middle. */
export function getMapImageSrc({ lat, lng }: Point, zoom: number, width: number, height: number): string {
  const center = `${lat},${lng}`
  const query = {
    center,
    zoom,
    size: `${width}x${height}`,
    maptype: 'roadmap',
    markers: `color:red|${center}`,
    sensor: false,
    key: $site.googleApiKey || undefined,
  }
  return `${service}staticmap?${buildQueryString(query)}`
}
