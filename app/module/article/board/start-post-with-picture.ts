import { BaseController } from '@/global/base/base-controller'
import { getPicture } from '@/global/file/camera'
import { goToPage } from '@/global/navigation/navigation'
import { hasUnsavedForm } from '@/global/visit/find-unsaved-form'
import type { Board } from './boards'

/** The picture for the form that is about to open. */
let pickedPicture: string | undefined

/** Lets the member pick a picture, then opens the form for a new post with it. An unfinished post opens at once. */
export async function startPostWithPicture({ postAddress }: Board): Promise<void> {
  const form = postAddress + 'add'
  if (hasUnsavedForm(form)) return goToPage(form)
  // Tells whether the member has left the screen before the picture was there.
  const screen = new BaseController()
  const picture = await getPicture()
  if (!picture || screen.closed) return
  pickedPicture = picture
  goToPage(form)
}

/** Returns the picture with which the form was opened, and forgets it: only the first call gets it. */
export function popPickedPicture(): string | undefined {
  const picture = pickedPicture
  pickedPicture = undefined
  return picture
}
