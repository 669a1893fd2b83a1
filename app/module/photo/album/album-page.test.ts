import { expect, it } from 'vitest'
import { makePhoto, photosOf } from '../../../../site/content/photos'
import { mockSite } from '../../../../site/testing'
import { useAlbumPage } from './album-page'

it('also shows the oldest photos of an album with more than a thousand', async () => {
  const site = mockSite()
  const oldPhotos = Array.from({ length: 1200 }, () => makePhoto(site, { iAlbumId: 62 }))
  photosOf(site).photos.push(...oldPhotos)
  const { photos } = useAlbumPage('62')
  while (photos.canLoadMore) await photos.loadMore()
  expect(photos.items.at(-1)?.getId()).toBe(oldPhotos.at(-1)!.iPhotoId)
  expect(site.asked('photo/fetch_photo')).toHaveLength(2)
})
