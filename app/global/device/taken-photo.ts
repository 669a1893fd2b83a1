import type { RestoredListenerEvent } from '@capacitor/app'
import { storage } from './storage'

/*
 * Android may end the app while its camera is open. Then the photo comes with the next start, and belongs where the
 * member was taking it.
 */

interface Place {
  /** That of the screen. */
  address: string
  /** Tells the fields of one screen apart. */
  name: string
}

const KEY = 'photoFor'
let taken: (Place & { webPath: string }) | undefined

export function forgetPhoto(): void {
  taken = undefined
  storage.remove(KEY)
}

/** Runs the camera for a place that's open. */
export function takeFor<T>(name: string, camera: () => Promise<T>): Promise<T> {
  storage.setRecord(KEY, { address: location.hash, name })
  return camera().finally(forgetPhoto)
}

/** Answers the address of the screen for which the photo is. */
export function keepPhoto({ pluginId, success, data }: RestoredListenerEvent): string | undefined {
  const place = storage.getRecord<Place>(KEY)
  forgetPhoto()
  if (pluginId !== 'Camera' || !success || !data?.webPath || !place) return
  taken = { ...place, webPath: data.webPath }
  return place.address
}

export const hasRestoredPhoto = (): boolean => taken?.address === location.hash

/** Hands it over, once. */
export function claimPhoto(name: string): { webPath: string } | undefined {
  if (!hasRestoredPhoto() || taken?.name !== name) return
  const photo = taken
  forgetPhoto()
  return photo
}
