import { askForText } from '@/global/dialog/ask-for-text'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { isUrl } from '@/global/text/validator'
import { isVimeoVideoUrl, isYoutubeVideoUrl } from '@/global/text/video-url'

/** The site's numbers for the hosts of videos. */
const hosts = { youtube: 1, vimeo: 2, other: 3 }

/** Returns the site's number for the host. Undefined if the text isn't a link with "https://" or so. */
export function getVideoHost(link: string): number | undefined {
  if (!isUrl(link)) return
  if (isYoutubeVideoUrl(link)) return hosts.youtube
  return isVimeoVideoUrl(link) ? hosts.vimeo : hosts.other
}

/** Shows an alert if the text isn't a link. */
function requireLink(text: string): boolean {
  const isLink = isUrl(text)
  if (!isLink) void $modal.alert(t('Invalid Video URL'))
  return isLink
}

/** Asks for the link of a video. Returns undefined if the member cancels or enters something else. */
export const askForVideoLink = (question = t('Paste your video URL')): Promise<string | undefined> =>
  askForText(question, 'Video URL', requireLink)
