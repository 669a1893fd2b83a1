import { askForText } from '@/global/dialog/ask-for-text'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { isUrl } from '@/global/text/validator'
import { isVimeoVideoUrl, isYoutubeVideoUrl } from '@/global/text/video-url'

/** Returns the site's number for YouTube, Vimeo or other hosts. Undefined if the text isn't a link with "https://" or so. */
export function getVideoHost(link: string): 1 | 2 | 3 | undefined {
  if (!isUrl(link)) return
  if (isYoutubeVideoUrl(link)) return 1
  return isVimeoVideoUrl(link) ? 2 : 3
}

/** Asks for the link of a video. Returns undefined if the member cancels, and after an alert if it isn't a link. */
export const askForVideoLink = (text = t('Paste your video URL')): Promise<string | undefined> =>
  askForText(text, 'Video URL', link => getVideoHost(link) ?? void $modal.alert(t('Invalid Video URL')))
