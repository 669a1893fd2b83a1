import type { RestoredListenerEvent } from '@capacitor/app'
import { storage } from './storage'

/*
 * Android may end the app while its camera is open. The photo then comes with the next start of the app. This file
 * brings it to the field for which the member has taken it.
 */

interface PhotoField {
  /** The address of the screen. */
  address: string
  /** Tells the fields of one screen apart. */
  name: string
}

const KEY = 'photoFor'
/** The photo that the member was taking when Android ended the app. It's kept until its field claims it. */
let restored: (PhotoField & { webPath: string }) | undefined

function clearPhotoRecovery(): void {
  restored = undefined
  storage.remove(KEY)
}

/** Opens the camera. Stores which field the photo is for, in case Android ends the app meanwhile. */
export function takeRecoverablePhoto<T>(fieldName: string, openCamera: () => Promise<T>): Promise<T> {
  storage.setRecord(KEY, { address: location.hash, name: fieldName })
  return openCamera().finally(clearPhotoRecovery)
}

/**
 * Takes the photo that Android hands over at the start of the app, and keeps it until its field claims it. Returns that
 * field.
 */
export function recoverPhoto({ pluginId, success, data }: RestoredListenerEvent): PhotoField | undefined {
  const field = storage.getRecord<PhotoField>(KEY)
  clearPhotoRecovery()
  if (pluginId !== 'Camera' || !success || !data?.webPath || !field) return
  restored = { ...field, webPath: data.webPath }
  return field
}

/** Whether a photo from before the restart is waiting for the open screen. */
export const hasRestoredPhoto = (): boolean => restored?.address === location.hash

/** Returns the photo that is waiting for this field of the open screen. A second call returns nothing. */
export function claimRestoredPhoto(fieldName: string): { webPath: string } | undefined {
  const photo = hasRestoredPhoto() ? restored : undefined
  if (photo?.name !== fieldName) return
  clearPhotoRecovery()
  return photo
}
