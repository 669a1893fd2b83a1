import { $site } from '@/settings/site'
import { storage } from '@/global/device/storage'

interface Picture {
  loading: Promise<string>
  /** The result of `loading`, once that has ended. */
  address?: string
}

/**
 * The pictures that were shown since the app started, so that they show again at once. Above the limit the oldest ones
 * are released.
 */
const pictures = new Map<string, Picture>()
const MOST_PICTURES = 200

/**
 * The caches on the device with copies of the pictures. When one is full, the other is emptied and filled next. So the
 * oldest copies are deleted first, and only the size of one cache must be known.
 */
const CACHES = ['pictures-0', 'pictures-1']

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
  const loading = loadThroughCache(url).then(URL.createObjectURL, () => url)
  const picture: Picture = { loading }
  void loading.then(address => (picture.address = address))
  pictures.set(url, picture)
  if (pictures.size > MOST_PICTURES) releasePicture(pictures.keys().next().value!)
  return loading
}

function releasePicture(url: string) {
  void pictures.get(url)?.loading.then(URL.revokeObjectURL)
  pictures.delete(url)
}

async function loadThroughCache(url: string): Promise<Blob> {
  const kept = await caches.match(url)
  if (kept) return kept.blob()
  const reply = await fetch(url)
  const picture = await reply.blob()
  if (!reply.ok || !picture.type.startsWith('image/')) throw new Error('No picture')
  addToCache(url, picture).catch(() => {})
  return picture
}

async function addToCache(url: string, picture: Blob) {
  // `half` is the index in `CACHES` of the cache that is being filled. `size` is the size of its pictures.
  const { half = 0, size = 0 } = storage.getRecord<{ half?: number; size?: number }>('pictures') ?? {}
  const isFull = size + picture.size > $site.imgCacheSize / 2
  const nextHalf = isFull ? 1 - half : half
  storage.setRecord('pictures', { half: nextHalf, size: isFull ? picture.size : size + picture.size })
  const name = CACHES[nextHalf]!
  if (isFull) await caches.delete(name)
  const cache = await caches.open(name)
  await cache.put(url, new Response(picture))
}
