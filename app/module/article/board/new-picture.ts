import { BaseController } from '@/global/base/base-controller'
import { getPicture } from '@/global/file/camera'
import { goToPage } from '@/global/navigation/navigation'
import { $globalData } from '@/global/session/global-data'
import { hasUnsavedForm } from '@/global/visit/restore-entered'
import type { Board } from './boards'

const KEY = 'boardPicture'

/**
 * Picks a picture and opens the form for a new post with it, unless the member has gone elsewhere meanwhile. Whoever was led
 * away from that form goes on there.
 */
export async function addPicture({ postAddress }: Board): Promise<void> {
  const form = postAddress + 'add'
  if (hasUnsavedForm(form)) return goToPage(form)
  const screen = new BaseController()
  const picture = await getPicture()
  if (!picture || screen.closed) return
  $globalData.set(KEY, picture)
  goToPage(form)
}

/** The picture that the form was opened with. Only the first call gets it. */
export function takePicture(): string | undefined {
  const picture = $globalData.get<string>(KEY)
  $globalData.set(KEY, undefined)
  return picture
}
