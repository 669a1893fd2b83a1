import { $site } from '@/settings/site'
import { sessionEnds } from '@/global/session/session'
import { storage } from '@/global/device/storage'

interface Picture {
  loading: Promise<string>
  /** Set once `loading` has ended. */
  address?: string
}

/**
 * The pictures that were shown since the app started, so that they show again at once. Above the limit the oldest ones
 * are released.
 */
const pictures = new Map<string, Picture>()
const MOST_PICTURES = 200
let session = 0

/** False for a missing address, and for pictures that are on the device already. */
const isCacheable = (url: string) => 'caches' in globalThis && !/^$|^(blob|data):|\/_capacitor_/.test(url)

/** Returns the address from which to show a picture, or undefined if `cachePicture` hasn't loaded it yet. */
export function findPictureAddress(url: string): string | undefined {
  return isCacheable(url) ? pictures.get(url)?.address : url
}

/**
 * Returns the address of the picture's copy on the device, which is created now if there is none. If that fails,
 * returns the picture's own address.
 */
export function cachePicture(url: string): Promise<string> {
  const known = pictures.get(url)
  if (known) return known.loading
  const entry: Picture = {
    loading: loadPicture(url)
      .then(URL.createObjectURL, () => url)
      .then(address => (entry.address = address)),
  }
  pictures.set(url, entry)
  if (pictures.size > MOST_PICTURES) releasePicture(pictures.keys().next().value!)
  return entry.loading
}

function releasePicture(url: string) {
  void pictures.get(url)?.loading.then(URL.revokeObjectURL)
  pictures.delete(url)
}

// The next member on this phone must not find any pictures of the last one. Because `session` changes, pictures that are
// still loading aren't stored either.
sessionEnds.add(() => {
  session++
  for (const url of pictures.keys()) releasePicture(url)
  storage.remove('pictures')
  if ('caches' in globalThis) for (const half of [0, 1]) void caches.delete(`pictures-${half}`)
})

async function loadPicture(url: string): Promise<Blob> {
  const started = session
  const kept = await caches.match(url)
  if (kept) return kept.blob()
  const reply = await fetch(url)
  const picture = await reply.blob()
  if (!reply.ok || !picture.type.startsWith('image/')) throw new Error('No picture')
  if (started === session) storeCopy(url, picture).catch(() => {})
  return picture
}

/**
 * Copies are stored in two caches. When one is full, the other is emptied and filled next. So the oldest copies are
 * deleted first, and only the size of one cache must be known.
 */
async function storeCopy(url: string, picture: Blob) {
  let { half = 0, size = 0 } = storage.getRecord<{ half?: number; size?: number }>('pictures') ?? {}
  const isFull = size + picture.size > $site.imgCacheSize / 2
  if (isFull) [half, size] = [1 - half, 0]
  storage.setRecord('pictures', { half, size: size + picture.size })
  if (isFull) await caches.delete(`pictures-${half}`)
  const cache = await caches.open(`pictures-${half}`)
  await cache.put(url, new Response(picture))
}
