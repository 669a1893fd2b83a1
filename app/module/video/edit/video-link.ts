import { askForText } from '@/global/dialog/ask-for'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { isUrl, isVimeoVideoUrl, isYoutubeVideoUrl } from '@/global/text/validator'

/** The site's number for where a link leads: YouTube, Vimeo, or anywhere else. Without a scheme it's no link. */
export function getLinkType(link: string): 1 | 2 | 3 | undefined {
  if (!isUrl(link)) return
  if (isYoutubeVideoUrl(link)) return 1
  return isVimeoVideoUrl(link) ? 2 : 3
}

/** Answers undefined if the member cancels, or if it was wrong. */
export const askForLink = (text = t('Paste your video URL')): Promise<string | undefined> =>
  askForText(text, 'Video URL', link => getLinkType(link) ?? void $modal.alert(t('Invalid Video URL')))
