import { expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { $history } from '@/global/navigation/router'
import editVideo from './edit-video'

it('sends a text back as it came unless somebody has changed it', async () => {
  const site = mockSite()
  mockDialogs()
  vi.spyOn($history, 'back').mockReturnValue()
  const sDescription = 'One<br />two &amp; <a href="https://example.org">three</a>'
  const video = { iVideoId: 701, sTitle: 'Tea &amp; milk', sDescription, iCategoryId: '2', auth: { view: 'friend' } }
  const sent = []
  for (const text of [undefined, 'Four <b>']) {
    site.next('video/detail', { reply: video }, 2)
    const form = editVideo.make({ iVideoId: '701' })
    await expect.poll(() => form.isReady).toBe(true)
    form.data.description = text ?? form.data.description
    await form.save()
    sent.push(site.asked('video/edit').at(-1))
  }
  const same = { title: 'Tea & milk', category_id: 2, iVideoId: 701, auth_view: 'friend', tags: '' }
  expect(sent).toEqual([
    { ...same, description: sDescription },
    { ...same, description: 'Four <b>' },
  ])
})
