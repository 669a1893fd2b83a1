import { expect, it } from 'vitest'
import { Video } from './video'

it.each([
  [{ sVideoUrl: 'https://example.org/clip', sCode: 'https://example.org/b.mp4' }, 'https://example.org/clip'],
  [{ sVideoUrl: '', sCode: 'http://example.org/b.MP4' }, 'https://example.org/b.MP4'],
  [{ sVideoUrl: null, sCode: 'a1B2c3D4mp4' }, undefined],
  [{ sCode: 12 }, undefined],
])('of %j it plays %s', (reply, file) => {
  expect(Video.from(reply).getFileUrl()).toBe(file)
})
