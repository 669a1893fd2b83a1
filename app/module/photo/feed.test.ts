import { expect, it } from 'vitest'
import { mockSite } from '../../../site/testing'
import { Post } from '@/module/activity/post/post'
import feed from './feed'
import { PhotoViewerController } from './viewer/photo-viewer'

it('links from a comment in the feed to the photo among the others of its album', async () => {
  mockSite()
  const oItem = { type: 'album_photo', id: 880 }
  const post = Post.from({ sActionType: 'comment_album_photo', oItem, oParent: { type: 'album', id: 62 } })
  const headline = feed.headlines.find(({ types }) => types.includes(post.getActionType()))!
  const address = (headline as any).item.url(post)
  expect(address).toBe('#/app/photos/album/62/album_photo/880')

  const [sParentType, iParentId, sModelType, iPhotoId] = address.split('/').slice(3)
  const vm = new PhotoViewerController({ sParentType, iParentId, sModelType, iPhotoId }, () => {})
  await expect.poll(() => vm.photos.length).toBeGreaterThan(1)
})
