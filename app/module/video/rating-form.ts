import { openForm } from '@/global/base/form/open-form'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import type { Video } from './video'

/** Opens the form that rates a video. Each member can do so only once. */
export async function openRatingForm(video: Video): Promise<void> {
  if (video.isRated()) return $modal.alert(t('You already rated'))
  await openForm({
    heading: 'Rate',
    button: 'Rate',
    api: 'video/rate',
    data: { ...video.getReference(), iVideoId: video.getId(), iRating: 0 },
    // The button stays disabled until the member has chosen a number of stars.
    fields: [{ name: 'iRating', label: 'Rating', kind: 'stars', labelInside: true, validate: stars => !stars }],
    onSuccess: ({ fRating }) => {
      video.bIsRating = true
      if (fRating !== undefined) video.fRating = fRating
    },
  })
}
