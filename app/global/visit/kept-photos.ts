import { keptPhotos } from './stored-entered'

/*
 * Keeps copies of the photos that the member has picked, until they are sent. Without them, the photos in an unfinished form
 * would be lost whenever the phone ends the app. Many Android phones do that each time the camera opens.
 *
 * A picked photo has an address such as "blob:https://localhost/5d1f…#/1790000000000.jpg". Everything before the "#" changes with
 * each start of the app.
 */

const CACHE = 'picked-photos'
const toCacheKey = (name: string) => `https://localhost/${encodeURIComponent(name)}`

/** `name` is the end of the photo's address, from the "#" on. */
export async function keepPhoto(name: string, photo: Blob): Promise<void> {
  const cache = await caches.open(CACHE)
  await cache.put(toCacheKey(name), new Response(photo))
}

/** Gives new addresses to the photos that are named in the `stored` texts, and deletes the copies of all others. */
export async function loadPhotos(stored: string): Promise<void> {
  const cache = await caches.open(CACHE)
  for (const request of await cache.keys()) {
    const name = decodeURIComponent(new URL(request.url).pathname.slice(1))
    const copy = stored.includes(name) ? await cache.match(request) : undefined
    if (copy) keptPhotos.set(name, URL.createObjectURL(await copy.blob()) + name)
    else await cache.delete(request)
  }
}
