import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { $globalData } from '@/global/session/global-data'
import { isUrl, isVimeoVideoUrl, isYoutubeVideoUrl } from '@/global/text/validator'

/** The site's number for where a link leads: YouTube, Vimeo, or anywhere else. Without a scheme it's no link. */
export function getLinkType(link: string): 1 | 2 | 3 | undefined {
  if (!isUrl(link)) return
  if (isYoutubeVideoUrl(link)) return 1
  return isVimeoVideoUrl(link) ? 2 : 3
}

/** A link that was wrong is there again at the next try, to be corrected. */
const WRONG_LINK = 'wrong video link'

/** Answers a link as it was typed; undefined if the member cancels. */
export async function askForLink(text = t('Paste your video URL')): Promise<string | undefined> {
  const { buttonIndex, input1 } = await $modal.prompt(text, 'Video URL', undefined, $globalData.get<string>(WRONG_LINK))
  $globalData.set(WRONG_LINK, '')
  if (buttonIndex !== 1 || !input1) return
  if (getLinkType(input1)) return input1
  $globalData.set(WRONG_LINK, input1)
  void $modal.alert(t('Invalid Video URL'))
}
