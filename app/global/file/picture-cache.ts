import { $site } from '@/settings/site'
import { sessionEnds } from '@/global/session/session'
import { storage } from '@/global/device/storage'

interface Found {
  search: Promise<string>
  /** Known once the search has ended. */
  address?: string
}

/**
 * The pictures that were shown since the app started: they show again at once. Beyond the limit the oldest are let go.
 */
const found = new Map<string, Found>()
const MOST_FOUND = 200
let session = 0

const isRemote = (url: string) => 'caches' in globalThis && !/^$|^(blob|data):|\/_capacitor_/.test(url)

/** The address to show a picture from, if it's known already. */
export function knownPicture(url: string): string | undefined {
  return isRemote(url) ? found.get(url)?.address : url
}

/**
 * The address of the picture's copy on the device, which is made now if there is none. If that fails, the picture's
 * own.
 */
export function findPicture(url: string): Promise<string> {
  const known = found.get(url)
  if (known) return known.search
  const entry: Found = {
    search: readCopy(url)
      .then(URL.createObjectURL, () => url)
      .then(address => (entry.address = address)),
  }
  found.set(url, entry)
  if (found.size > MOST_FOUND) letGo(found.keys().next().value!)
  return entry.search
}

function letGo(url: string) {
  void found.get(url)?.search.then(URL.revokeObjectURL)
  found.delete(url)
}

// The next member on this phone must not find the pictures of the last one, nor those that are still loading.
sessionEnds.add(() => {
  session++
  for (const url of found.keys()) letGo(url)
  storage.remove('pictures')
  if ('caches' in globalThis) for (const half of [0, 1]) void caches.delete(`pictures-${half}`)
})

async function readCopy(url: string): Promise<Blob> {
  const started = session
  const kept = await caches.match(url)
  if (kept) return kept.blob()
  const reply = await fetch(url)
  const picture = await reply.blob()
  if (!reply.ok || !picture.type.startsWith('image/')) throw new Error('No picture')
  if (started === session) keep(url, picture).catch(() => {})
  return picture
}

/**
 * The copies lie in two caches. When one is full, the other is emptied and filled next: so the oldest copies go first,
 * and only the size of one cache has to be known.
 */
async function keep(url: string, picture: Blob) {
  let { half = 0, size = 0 } = storage.getRecord<{ half?: number; size?: number }>('pictures') ?? {}
  const isFull = size + picture.size > $site.imgCacheSize / 2
  if (isFull) [half, size] = [1 - half, 0]
  storage.setRecord('pictures', { half, size: size + picture.size })
  if (isFull) await caches.delete(`pictures-${half}`)
  const cache = await caches.open(`pictures-${half}`)
  await cache.put(url, new Response(picture))
}
