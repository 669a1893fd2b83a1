/** Such as "blob:…", "content://…" or "https://localhost/_capacitor_file_/…". */
const DEVICE_FILE = /^(?:blob:|file:\/\/|content:\/\/|capacitor:\/\/|data:\w+\/)\S*$|^\S+\/_capacitor_\w+_\/\S+$/

/**
 * Stands for the address of a photo that the member is still taking or choosing, and counts as a file. So if the app ends
 * meanwhile, an alert says that the photo is missing when the rest is restored.
 */
export const PENDING_FILE = 'file://'

/** Whether a text is the address of a photo or video on the phone. */
export const isDeviceFile = (text: string): boolean => DEVICE_FILE.test(text)

/** Returns all texts in a value, however deeply they are nested. */
export function getNestedTexts(value: unknown): string[] {
  const texts: string[] = []
  // `JSON.stringify` passes each part of the value to this function, as it would be stored.
  JSON.stringify([value], (_name, part) => {
    if (part && typeof part === 'string') texts.push(part)
    return part
  })
  return texts
}
