import { Capacitor } from '@capacitor/core'
import {
  Camera,
  CameraErrorCode,
  CameraResultType,
  CameraSource,
  EncodingType,
  MediaTypeSelection,
} from '@capacitor/camera'
import { $site } from '@/settings/site'
import { ignoreSecondTap } from '@/global/device/second-tap'
import { claimRestoredPhoto, takeRecoverablePhoto } from '@/global/device/taken-photo'
import { confirmNewPick, trackPickedPhoto } from '@/global/visit/picks'
import { storeEntered } from '@/global/visit/stored-entered'
import { type English, plural, t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import { openSheet } from '@/global/dialog/overlay'
import { toJpeg } from './to-jpeg'

const size = $site.imgTargetSize
const UNREADABLE = 'This photo can not be read'

export type PictureSource = 'CAMERA' | 'PHOTOLIBRARY'

/** A photo as the plug-in returns it. */
interface Photo {
  webPath?: string
}

/** To be checked before the camera opens. A browser allows it only right after a tap, and reports no error otherwise. */
export const canOpenCamera = (): boolean => Capacitor.isNativePlatform() || navigator.userActivation?.isActive !== false

/**
 * Takes or picks one picture. Returns an address at which it can be shown and uploaded, or undefined if the member has
 * cancelled. The picture is an upright JPEG, no larger than `$site.imgTargetSize`. If Android ends the app while the camera
 * is open, the photo is restored to the field with this `fieldName`: see `claimRestoredJpeg`.
 */
export async function getPicture(source: PictureSource = 'PHOTOLIBRARY', fieldName = ''): Promise<string | undefined> {
  if (!(await confirmPicker(fieldName))) return
  const pick = source === 'CAMERA' ? takePicture(fieldName) : pickPictures(1)
  const [picture] = (await trackPickedPhoto(pick, fieldName)) ?? []
  return picture
}

/**
 * To be called when a field for pictures appears. If Android ended the app while the camera was open for this field, returns
 * the photo that the member has taken.
 */
export async function claimRestoredJpeg(fieldName = ''): Promise<string | undefined> {
  const photo = claimRestoredPhoto(fieldName)
  const [picture] = (photo && (await trackPickedPhoto(toJpegs([photo]), fieldName))) ?? []
  return picture
}

const isAndroid = () => Capacitor.getPlatform() === 'android'

const takePhoto = () =>
  Camera.takePhoto({ targetWidth: size, targetHeight: size, encodingType: EncodingType.JPEG, webUseInput: true })

const asJpeg = { quality: 90, width: size, height: size, resultType: CameraResultType.Uri }

/** Uses an older function of the plug-in. With the newer one, the photo is lost if Android ends the app meanwhile. */
const takePhotoOnAndroid = () => Camera.getPhoto({ ...asJpeg, source: CameraSource.Camera })

/** Returns an empty list if the member has cancelled. */
async function takePicture(fieldName: string): Promise<string[]> {
  const open = () => (isAndroid() ? takeRecoverablePhoto(fieldName, takePhotoOnAndroid) : takePhoto())
  const photo = await openPicker<Photo>(open)
  return toJpegs(photo ? [photo] : [])
}

/**
 * Whether the browser can read photos in every format. Most of an iPhone's photos are HEIC. No browser on Android reads
 * that, and an iPhone's browser does since iOS 17, which also brought the property `popover`.
 */
const canReadAllFormats = () => !isAndroid() && (Capacitor.getPlatform() === 'web' || 'popover' in document.body)

/** The plug-in takes 0 for "no limit". */
const toPickerLimit = (maxCount: number) => (maxCount === Infinity ? 0 : maxCount)

async function pickPictures(maxCount: number): Promise<string[]> {
  const pick = canReadAllFormats() ? pickUnconvertedPhotos : pickJpegs
  return toJpegs((await openPicker(() => pick(maxCount))) ?? [])
}

async function pickUnconvertedPhotos(maxCount: number): Promise<Photo[]> {
  const { results } = await Camera.chooseFromGallery({
    targetWidth: size,
    targetHeight: size,
    allowMultipleSelection: maxCount > 1,
    limit: toPickerLimit(maxCount),
  })
  return results
}

/**
 * Uses older functions of the plug-in, which convert photos to JPEG. This is only for phones that need it, because these
 * functions fail with some photos that are only in iCloud.
 */
async function pickJpegs(maxCount: number): Promise<Photo[]> {
  if (maxCount > 1) return (await Camera.pickImages({ ...asJpeg, limit: toPickerLimit(maxCount) })).photos
  return [await Camera.getPhoto({ ...asJpeg, source: CameraSource.Photos })]
}

/** Asks whether to take a picture or to pick some from the library. Returns at most `maxCount` pictures. */
export async function askForPictures(maxCount = 1, fieldName = ''): Promise<string[]> {
  // The last pictures may still be converted. If there is room for several, these are added to them, and don't replace them.
  const addsToLast = maxCount > 1 && !lastPick
  if (!addsToLast && !(await confirmPicker(fieldName))) return []
  let pictures: string[] | undefined
  const pick = async (picking: Promise<string[]>) => {
    pictures = await trackPickedPhoto(picking, fieldName)
  }
  await openSheet([
    { text: 'Take Photo', run: () => pick(takePicture(fieldName)) },
    { text: 'Select From Gallery', run: () => pick(pickPictures(maxCount)) },
  ])
  return limitPictures(pictures ?? [], maxCount)
}

/** Leaves out the pictures after the first `maxCount`. If there are any, an alert says so. */
export function limitPictures(pictures: string[], maxCount: number): string[] {
  if (pictures.length > maxCount)
    void $modal.alert(
      plural(
        maxCount,
        'There was only room for %s more photo: the others were left out.',
        'There was only room for %s more photos: the others were left out.',
      ),
    )
  return pictures.slice(0, maxCount)
}

/** When the member picks a video, an iPhone copies it into the app's documents, and never deletes the copy. */
async function deleteVideoCopies() {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  await Filesystem.rmdir({ path: 'ion_ios_camera_videos', directory: Directory.Documents, recursive: true })
}
// Copies from an earlier run are no longer needed.
if (Capacitor.getPlatform() === 'ios') deleteVideoCopies().catch(() => {})

/** Lets the member pick a video, and returns its address. It must be uploaded with the type "video". */
export async function pickVideo(fieldName = ''): Promise<string | undefined> {
  if (!(await confirmPicker(fieldName, Capacitor.getPlatform() !== 'web'))) return
  const openVideoLibrary = () => Camera.chooseFromGallery({ mediaType: MediaTypeSelection.Video })
  const picked = await trackPickedPhoto(openPicker(openVideoLibrary, 'This video can not be read'), fieldName)
  const path = picked?.results[0]?.webPath
  // Android doesn't encode the file's name, so the address would end at a "#" in it.
  return path && isAndroid() ? encodeURI(path).replace(/[#?]/g, encodeURIComponent) : path
}

/** Reads a picked picture as a data URL, for requests that take it as one of their fields. */
export async function toDataUrl(address?: string): Promise<string | undefined> {
  if (!address) return
  const file = await (await fetch(address)).blob()
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })
}

/** What the member reads after an error of the plug-in, by its code or by words in its message. */
const faults: { text: English; signs: string[] }[] = [
  {
    text: "The app may not use the camera. You can allow it in the phone's settings, under the apps.",
    signs: [CameraErrorCode.CameraPermissionDenied, 'denied access to camera'],
  },
  {
    text: 'This device has no camera.',
    signs: [CameraErrorCode.NoCameraAvailable, 'have a camera', 'resolve camera'],
  },
  {
    text: 'The application does not have sufficient storage permissions.',
    signs: [CameraErrorCode.GalleryPermissionDenied, 'READ_EXTERNAL_STORAGE', 'denied access to photos'],
  },
]
const cancelled: unknown[] = [CameraErrorCode.TakePhotoCancelled, CameraErrorCode.ChooseMediaCancelled]

/** What the member takes or picks, until the plug-in has returned it. A second call would make it lose that. */
let lastPick: Promise<unknown> | undefined

/**
 * Like `confirmNewPick`, but with `returnsToLastCall`, also waits until the plug-in has read the last pick. To its last
 * call, the plug-in returns all photos and videos on an iPhone, and videos on Android. Without waiting, a chat would send a
 * photo that was picked for somebody else, or that the member has just replaced.
 */
const confirmPicker = (fieldName: string, returnsToLastCall = Capacitor.getPlatform() === 'ios'): Promise<boolean> =>
  confirmNewPick(fieldName, returnsToLastCall ? lastPick : undefined)

/**
 * Opens the camera or the library, and tells the member if that fails, but not if they have cancelled. `unreadable` is
 * the message for all unknown errors, such as a full phone, or a file that is only in the cloud while the phone is
 * offline.
 */
async function openPicker<T>(run: () => Promise<T>, unreadable: English = UNREADABLE): Promise<T | undefined> {
  try {
    // The phone may end the app while the camera is open.
    storeEntered()
    // Ignores a second tap while the library opens. After a second call, the plug-in would never end the first one.
    ignoreSecondTap()
    const pick = run()
    lastPick = pick
    return await pick
  } catch (error) {
    const { code, message = '' } = error as { code?: string; message?: string }
    console.info('No picture:', message)
    if (cancelled.includes(code) || /cancel/i.test(message)) return
    const fault = faults.find(({ signs }) => signs.some(sign => sign === code || message.includes(sign)))
    void $modal.alert(t(fault?.text ?? unreadable))
  } finally {
    lastPick = undefined
  }
}

let lastConversion: Promise<unknown> = Promise.resolve()

/** Converts pictures one after another, because each takes much of the phone's memory. */
function toJpegs(picked: Photo[]): Promise<string[]> {
  const pictures = lastConversion.then(() => convertPictures(picked))
  lastConversion = pictures
  return pictures
}

async function convertPictures(picked: Photo[]): Promise<string[]> {
  const pictures: string[] = []
  for (const { webPath } of picked) {
    if (!webPath) continue
    try {
      pictures.push(await toJpeg(webPath))
    } catch (error) {
      console.warn(error)
      void $modal.alert(t(UNREADABLE))
    } finally {
      // Only a browser keeps the original in memory. On a phone this does nothing.
      URL.revokeObjectURL(webPath)
    }
  }
  return pictures
}
