import { keepPhoto } from '@/global/visit/kept-photos'
import { $site } from '@/settings/site'

/** Converts any picture to an upright JPEG, no larger than `$site.imgTargetSize`, and returns its address. */
export async function toJpeg(path: string): Promise<string> {
  // An image element turns the picture upright in all browsers. Newer ways to read a picture do so only in some.
  const picture = new Image()
  picture.src = path
  await picture.decode()
  const { naturalWidth, naturalHeight } = picture
  const scale = Math.min(1, $site.imgTargetSize / Math.max(naturalWidth, naturalHeight))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(naturalWidth * scale)
  canvas.height = Math.round(naturalHeight * scale)
  const context = canvas.getContext('2d')!
  context.imageSmoothingQuality = 'high'
  // JPEG has no transparency, so without a white background transparent parts would turn black.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  const jpeg = await new Promise<Blob | null>(done => canvas.toBlob(done, 'image/jpeg', 0.5))
  if (!jpeg) throw new Error('The picture could not be written')
  // The upload takes the file's name from the end of the address.
  const name = `#/${Date.now()}.jpg`
  keepPhoto(name, jpeg).catch(console.warn)
  return URL.createObjectURL(jpeg) + name
}
