import { BaseController } from '@/global/base/base-controller'
import { getPicture } from '@/global/file/camera'
import { goToPage } from '@/global/navigation/navigation'
import { $globalData } from '@/global/session/global-data'
import { hasUnsavedForm } from '@/global/visit/find-unsaved-form'
import type { Board } from './boards'

const KEY = 'boardPicture'

/** Lets the member pick a picture, then opens the form for a new post with it. An unfinished post opens at once. */
export async function startPostWithPicture({ postAddress }: Board): Promise<void> {
  const form = postAddress + 'add'
  if (hasUnsavedForm(form)) return goToPage(form)
  // Tells whether the member has left the screen before the picture was there.
  const screen = new BaseController()
  const picture = await getPicture()
  if (!picture || screen.closed) return
  $globalData.set(KEY, picture)
  goToPage(form)
}

/** Returns the picture with which the form was opened, and forgets it: only the first call gets it. */
export function popPickedPicture(): string | undefined {
  const picture = $globalData.get<string>(KEY)
  $globalData.set(KEY, undefined)
  return picture
}
