import { Capacitor } from '@capacitor/core'
import { Camera, CameraErrorCode, EncodingType, MediaTypeSelection } from '@capacitor/camera'
import { $site } from '@/settings/site'
import { t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import { openSheet } from '@/global/dialog/overlay'

export type PictureSource = 'CAMERA' | 'PHOTOLIBRARY'

/** Without a tap, a browser neither opens it nor says so. */
export const canOpenCamera = (): boolean => Capacitor.isNativePlatform() || navigator.userActivation?.isActive !== false

/**
 * Takes or picks one picture and answers an address that can be shown and uploaded; nothing when the member thought
 * better of it. It is an upright JPEG of at most 1280 pixels.
 */
export async function getPicture(source: PictureSource = 'PHOTOLIBRARY'): Promise<string | undefined> {
  if (source === 'PHOTOLIBRARY') return (await getPictures(false))[0]
  const photo = await ask(() => Camera.takePhoto({ ...size(), encodingType: EncodingType.JPEG, webUseInput: true }))
  return photo?.webPath && toJpeg(photo.webPath)
}

/** As many pictures from the library as the member picks. */
export async function getPictures(several = true): Promise<string[]> {
  const picked = await ask(() => Camera.chooseFromGallery({ ...size(), allowMultipleSelection: several }))
  const pictures = []
  for (const { webPath } of picked?.results ?? []) pictures.push(webPath && (await toJpeg(webPath)))
  return pictures.filter(address => !!address) as string[]
}

/** Lets the member choose where they come from: one from the camera, or as many from the library as they may pick. */
export async function choosePictures(several = false): Promise<string[]> {
  let pictures: (string | undefined)[] = []
  await openSheet([
    { text: 'Take Photo', run: async () => (pictures = [await getPicture('CAMERA')]) },
    { text: 'Select From Gallery', run: async () => (pictures = await getPictures(several)) },
  ])
  return pictures.filter(address => !!address) as string[]
}

/** A video from the library, as an address to upload with the type "video". */
export async function getVideo(): Promise<string | undefined> {
  const picked = await ask(() => Camera.chooseFromGallery({ mediaType: MediaTypeSelection.Video }))
  return picked?.results[0]?.webPath
}

/** A picked picture as text, for the requests that take it among their fields. */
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

/** Whoever leaves the camera or the library knows it; only a missing permission has to be said. */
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

/** The library may hold any kind of picture, and a browser leaves its size as it is. */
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
  // What was see-through would turn black.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  picture.close()
  const jpeg = await new Promise<Blob | null>(done => canvas.toBlob(done, 'image/jpeg', 0.5))
  if (!jpeg) throw new Error('The picture could not be written')
  // The upload takes the file's name from the end of the address.
  return `${URL.createObjectURL(jpeg)}#/${Date.now()}.jpg`
}
