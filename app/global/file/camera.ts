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
import { coverTap } from '@/global/device/cover-tap'
import { claimPhoto, takeFor } from '@/global/device/taken-photo'
import { trackPick } from '@/global/visit/picks'
import { storeEntered } from '@/global/visit/stored-entered'
import { type English, plural, t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import { openSheet } from '@/global/dialog/overlay'
import { toJpeg } from './to-jpeg'

const size = $site.imgTargetSize
const UNREADABLE = 'This photo can not be read'
const FORBIDDEN = "The app may not use the camera. You can allow it in the phone's settings, under the apps."

export type PictureSource = 'CAMERA' | 'PHOTOLIBRARY'

/** A browser opens the camera only after a tap, and doesn't say when it refuses. */
export const canOpenCamera = (): boolean => Capacitor.isNativePlatform() || navigator.userActivation?.isActive !== false

/**
 * Takes or picks one picture, and answers an address at which it can be shown and uploaded, or nothing if the member
 * has cancelled. It is an upright JPEG, no larger than `$site.imgTargetSize`. If a screen opens the camera in several
 * places, each has a `name`.
 */
export async function getPicture(source: PictureSource = 'PHOTOLIBRARY', name = ''): Promise<string | undefined> {
  if (source === 'PHOTOLIBRARY') return (await getPictures(1))[0]
  const take = () => (isAndroid() ? takeFor(name, takeOnAndroid) : takeAnywhere())
  return (await convert([await ask<{ webPath?: string }>(take)]))[0]
}

/** What was taken there when the phone ended the app. To be called when the place opens. */
export const getRestoredPicture = async (name = ''): Promise<string | undefined> =>
  (await convert([claimPhoto(name)]))[0]

const isAndroid = () => Capacitor.getPlatform() === 'android'

const takeAnywhere = () =>
  Camera.takePhoto({ targetWidth: size, targetHeight: size, encodingType: EncodingType.JPEG, webUseInput: true })

const asJpeg = { quality: 90, width: size, height: size, resultType: CameraResultType.Uri }

/** What the plug-in's newer function has taken is lost if Android ends the app meanwhile. */
const takeOnAndroid = () => Camera.getPhoto({ ...asJpeg, source: CameraSource.Camera })

/**
 * Whether the browser can read photos as they are. Most of an iPhone's are HEIC: no browser on Android reads that, and those
 * on iPhones do only since iOS 17, which also brought `popover`.
 */
const canReadAll = () => !isAndroid() && (Capacitor.getPlatform() === 'web' || 'popover' in document.body)

async function getPictures(most: number): Promise<string[]> {
  const pick = canReadAll() ? pickAsTheyAre : pickAsJpeg
  return convert((await ask(() => pick(most))) ?? [])
}

async function pickAsTheyAre(most: number): Promise<{ webPath?: string }[]> {
  const limit = most === Infinity ? 0 : most
  const options = { targetWidth: size, targetHeight: size, allowMultipleSelection: most > 1, limit }
  return (await Camera.chooseFromGallery(options)).results
}

/** The plug-in's older functions. On iPhones they fail with some photos that are only in iCloud. */
async function pickAsJpeg(most: number): Promise<{ webPath?: string }[]> {
  if (most > 1) return (await Camera.pickImages({ ...asJpeg, limit: most === Infinity ? 0 : most })).photos
  return [await Camera.getPhoto({ ...asJpeg, source: CameraSource.Photos })]
}

/** Asks whether to take a picture or to pick from the library, where the member may pick several. */
export async function choosePictures(most = 1, name = ''): Promise<string[]> {
  let pictures: string[] = []
  await openSheet([
    {
      text: 'Take Photo',
      run: async () => (pictures = [await getPicture('CAMERA', name)].flatMap(path => path ?? [])),
    },
    { text: 'Select From Gallery', run: async () => (pictures = await getPictures(most)) },
  ])
  if (pictures.length > most)
    void $modal.alert(
      plural(
        most,
        'There was only room for %s more photo: the others were left out.',
        'There was only room for %s more photos: the others were left out.',
      ),
    )
  return pictures.slice(0, most)
}

/** An iPhone copies each video that is picked into the app's documents, and leaves it there. */
async function dropOldVideos() {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  await Filesystem.rmdir({ path: 'ion_ios_camera_videos', directory: Directory.Documents, recursive: true })
}
// Nothing needs those of an earlier run.
if (Capacitor.getPlatform() === 'ios') dropOldVideos().catch(() => {})

/** Answers the address of a video from the library, to be uploaded with the type "video". */
export async function getVideo(): Promise<string | undefined> {
  const pick = () => Camera.chooseFromGallery({ mediaType: MediaTypeSelection.Video })
  const picked = await ask(pick, 'This video can not be read')
  const path = picked?.results[0]?.webPath
  // Android leaves the file's name in it as it is: the address would end at a "#".
  return path && isAndroid() ? encodeURI(path).replace(/[#?]/g, encodeURIComponent) : path
}

/** Turns a picked picture into text, for requests that take it as one of their fields. */
export const toDataUrl = (address: string): Promise<string> => trackPick(readFile(address))

async function readFile(address: string): Promise<string> {
  const file = await (await fetch(address)).blob()
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })
}

/** What the member reads in place of a picture, by the plug-in's code or words. */
const faults: [sign: string | RegExp, text: English][] = [
  [CameraErrorCode.CameraPermissionDenied, FORBIDDEN],
  [/denied access to camera/, FORBIDDEN],
  [CameraErrorCode.NoCameraAvailable, 'This device has no camera.'],
  [/have a camera|resolve camera/, 'This device has no camera.'],
  [CameraErrorCode.GalleryPermissionDenied, 'The application does not have sufficient storage permissions.'],
  [/READ_EXTERNAL_STORAGE|denied access to photos/, 'The application does not have sufficient storage permissions.'],
]
const cancelled: unknown[] = [CameraErrorCode.TakePhotoCancelled, CameraErrorCode.ChooseMediaCancelled]

/**
 * `unreadable` is said of whatever else goes wrong: the phone may be full, or offline while the file is only in its cloud.
 * Who has cancelled reads nothing.
 */
async function ask<T>(run: () => Promise<T>, unreadable: English = UNREADABLE): Promise<T | undefined> {
  try {
    storeEntered()
    // A second tap while the library opens would take the answer from the first, which would never end.
    coverTap()
    return await trackPick(run())
  } catch (error) {
    const { code, message = '' } = error as { code?: string; message?: string }
    console.info('No picture:', message)
    if (cancelled.includes(code) || /cancel/i.test(message)) return
    const fault = faults.find(([sign]) => (typeof sign === 'string' ? sign === code : sign.test(message)))
    void $modal.alert(t(fault?.[1] ?? unreadable))
  }
}

let converted: Promise<unknown> = Promise.resolve()

/**
 * In the order in which they were picked, because each takes much of the phone's memory, and so that the last one stays
 * where there is room for only one.
 */
function convert(picked: Parameters<typeof toPictures>[0]): Promise<string[]> {
  const pictures = trackPick(converted.then(() => toPictures(picked)))
  converted = pictures
  return pictures
}

async function toPictures(picked: ({ webPath?: string } | undefined)[]): Promise<string[]> {
  const pictures: string[] = []
  for (const photo of picked) {
    if (!photo?.webPath) continue
    try {
      pictures.push(await toJpeg(photo.webPath))
    } catch (error) {
      console.warn(error)
      void $modal.alert(t(UNREADABLE))
    }
  }
  return pictures
}
