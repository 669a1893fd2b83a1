import type { SitePart } from '../site.ts'

const names = [
  'Praia da Luz',
  'Riverside Park',
  'Café Aurora',
  'Northern Valley Library',
  'The Old Harbour',
  'Track & Field Club',
]

/** Stands in for the map service, whose requests need no session. */
const location: SitePart = () => {
  const places = Array.from({ length: 26 }, (_, i) => ({
    place_id: `place-${i}`,
    name: names[i % names.length]! + (i < names.length ? '' : ` ${1 + Math.floor(i / names.length)}`),
    vicinity: `${i + 1} Harbour Street`,
    icon: '/picture/place.svg',
    geometry: { location: { lat: 37.0868 + i / 1000, lng: -8.7267 } },
  }))
  const addresses = places.map(({ vicinity, ...place }, i) => ({
    ...place,
    formatted_address: `${vicinity}, ${['8600 Lagos, Portugal', 'Porto, Portugal', 'London N1 9GU, UK'][i % 3]}`,
  }))
  return {
    requests: {},
    open: {
      'maps/api/place/nearbysearch/json': ({ data }) => searchPlaces(data, places, data.keyword),
      'maps/api/place/textsearch/json': ({ data }) => searchPlaces(data, addresses, data.query),
    },
  }
}

function searchPlaces({ pagetoken }: Record<string, any>, places: { name: string }[], text: unknown) {
  const words = String(text ?? '').toLowerCase()
  const first = Number(pagetoken) || 0
  const found = places.filter(place => JSON.stringify(place).toLowerCase().includes(words))
  const results = found.slice(first, first + 20)
  return {
    status: results.length ? 'OK' : 'ZERO_RESULTS',
    results,
    ...(found.length > first + 20 && { next_page_token: String(first + 20) }),
  }
}

export default location
