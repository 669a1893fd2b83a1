import { keptPhotos, readStoredTexts } from './stored-entered'

/*
 * Keeps copies of the photos that the member has picked, until they are sent. Without them, the photos in an unfinished form
 * would be lost whenever the phone ends the app. Many Android phones do that each time the camera opens.
 *
 * A picked photo has an address such as "blob:https://localhost/5d1f…#/1790000000000.jpg". Everything before the "#" changes
 * with each start of the app.
 */

const toCacheKey = (name: string) => `https://localhost/${encodeURIComponent(name)}`
const toName = ({ url }: Request) => decodeURIComponent(new URL(url).pathname.slice(1))

/** Gives new addresses to the photos of unfinished texts, and deletes all other copies from before the start of the app. */
async function openCopies(): Promise<Cache> {
  const texts = readStoredTexts()
  const cache = await caches.open('picked-photos')
  for (const request of await cache.keys()) {
    const name = toName(request)
    const copy = texts.includes(name) ? await cache.match(request) : undefined
    if (copy) keptPhotos.set(name, URL.createObjectURL(await copy.blob()) + name)
    else await cache.delete(request)
  }
  return cache
}

export const copies = openCopies()
copies.catch(console.warn)

/** `name` is the end of the photo's address, from the "#" on. */
export async function keepPhoto(name: string, photo: Blob): Promise<void> {
  const cache = await copies
  await cache.put(toCacheKey(name), new Response(photo))
}
