import { expect, it, onTestFinished } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { $viewer } from '@/global/session/viewer'
import { Photo } from '../photo'
import { PhotoActions } from './photo-actions'

it.each([
  ['the pictures that the site has made of it', { user_image: '/s.jpg', big_user_image: '/l.jpg' }, '/s.jpg', '/l.jpg'],
  ['the photo itself if the site returns none', {}, '/small.jpg', '/large.jpg'],
])('shows as the new profile photo %s', async (_what, reply, imgIcon, sProfilePhotoUrl) => {
  mockSite().next('photo/setprofile', { reply })
  mockDialogs()
  onTestFinished($viewer.reset)
  const author = { iUserId: 2, UserProfileImg_Url: '/author.jpg' }
  const vm = new PhotoActions(
    Photo.from({ iPhotoId: 880, sPhotoUrl: '/small.jpg', sFullPhotoUrl: '/large.jpg', ...author }),
  )
  await vm.runAction(vm.getActions().find(({ text }) => text === 'Make Profile Photo')!)
  expect($viewer.get()).toEqual({ imgIcon, sProfilePhotoUrl })
})
