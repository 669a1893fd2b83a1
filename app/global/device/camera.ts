import { Capacitor } from '@capacitor/core'
import { Camera, CameraErrorCode, EncodingType, MediaTypeSelection } from '@capacitor/camera'
import { $site } from '@/settings/site'
import { t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import { openSheet } from '@/global/dialog/overlay'

export type PictureSource = 'CAMERA' | 'PHOTOLIBRARY'

/** A browser opens the camera only after a tap, and doesn't say when it refuses. */
export const canOpenCamera = (): boolean => Capacitor.isNativePlatform() || navigator.userActivation?.isActive !== false

/**
 * Takes or picks one picture, and answers an address at which it can be shown and uploaded, or nothing if the member
 * has cancelled. It is an upright JPEG, no larger than `$site.imgTargetSize`.
 */
export async function getPicture(source: PictureSource = 'PHOTOLIBRARY'): Promise<string | undefined> {
  if (source === 'PHOTOLIBRARY') return (await getPictures(false))[0]
  const photo = await ask(() => Camera.takePhoto({ ...size(), encodingType: EncodingType.JPEG, webUseInput: true }))
  return photo?.webPath && toJpeg(photo.webPath)
}

async function getPictures(several: boolean): Promise<string[]> {
  const picked = await ask(() => Camera.chooseFromGallery({ ...size(), allowMultipleSelection: several }))
  const pictures = []
  for (const { webPath } of picked?.results ?? []) pictures.push(webPath && (await toJpeg(webPath)))
  return pictures.filter(address => !!address) as string[]
}

/** Asks whether to take a picture or to pick from the library, where the member may pick `several`. */
export async function choosePictures(several = false): Promise<string[]> {
  let pictures: (string | undefined)[] = []
  await openSheet([
    { text: 'Take Photo', run: async () => (pictures = [await getPicture('CAMERA')]) },
    { text: 'Select From Gallery', run: async () => (pictures = await getPictures(several)) },
  ])
  return pictures.filter(address => !!address) as string[]
}

/** Answers the address of a video from the library, to be uploaded with the type "video". */
export async function getVideo(): Promise<string | undefined> {
  const picked = await ask(() => Camera.chooseFromGallery({ mediaType: MediaTypeSelection.Video }))
  return picked?.results[0]?.webPath
}

/** Turns a picked picture into text, for requests that take it as one of their fields. */
export async function toDataUrl(address: string): Promise<string> {
  const file = await (await fetch(address)).blob()
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })
}

const size = () => ({ targetWidth: $site.imgTargetSize, targetHeight: $site.imgTargetSize, correctOrientation: true })

/** Says nothing when the member has cancelled, but tells them of a missing permission. */
async function ask<T>(run: () => Promise<T>): Promise<T | undefined> {
  try {
    return await run()
  } catch (error) {
    const { code, message = '' } = error as { code?: string; message?: string }
    if (code === CameraErrorCode.GalleryPermissionDenied || message.includes('READ_EXTERNAL_STORAGE')) {
      void $modal.alert(t('The application does not have sufficient storage permissions.'))
    } else console.info('No picture:', message)
  }
}

/** A library may hold other kinds of pictures, and browsers don't reduce them. */
async function toJpeg(path: string): Promise<string | undefined> {
  try {
    return await convert(path)
  } catch (error) {
    console.warn(error)
    void $modal.alert(t('This picture can not be read'))
  }
}

async function convert(path: string): Promise<string> {
  const file = await (await fetch(path)).blob()
  if (path.startsWith('blob:')) URL.revokeObjectURL(path)
  const picture = await createImageBitmap(file, { imageOrientation: 'from-image' })
  const scale = Math.min(1, $site.imgTargetSize / Math.max(picture.width, picture.height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(picture.width * scale)
  canvas.height = Math.round(picture.height * scale)
  const context = canvas.getContext('2d')!
  // JPEG has no transparency: without a white ground, transparent parts would turn black.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  picture.close()
  const jpeg = await new Promise<Blob | null>(done => canvas.toBlob(done, 'image/jpeg', 0.5))
  if (!jpeg) throw new Error('The picture could not be written')
  // The upload takes the file's name from the end of the address.
  return `${URL.createObjectURL(jpeg)}#/${Date.now()}.jpg`
}
