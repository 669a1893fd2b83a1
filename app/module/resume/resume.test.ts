import { expect, it } from 'vitest'
import { ListController } from '@/global/base/list/list-controller'
import { mockSite } from '../../../site/testing'
import { Resume } from './resume'
import { ResumeActions } from './resume-actions'

it('lists all viewers, also a member whose id equals that of a resume, and anonymous ones', async () => {
  const members = [{ iUserId: 5, iResumeId: 12 }, { iUserId: 12 }].map(ids => ({ sModelType: 'user', ...ids }))
  const visitor = { sModelType: 'vtresume_more_viewer', text1: 'Somebody' }
  const others = ['from Porto', 'from Lagos'].map(text2 => ({ ...visitor, text2 }))
  mockSite().next('vtresume/fetch', { reply: [...members, ...others] })
  const list = new ListController({ apiService: 'vtresume/fetch', itemModel: Resume })
  await list.loadMore()
  expect(list.items).toHaveLength(4)
})

it('endorses a skill once, also if the resume reloads meanwhile', async () => {
  const site = mockSite()
  const { onEndorse } = new ResumeActions(Resume.from({ iResumeId: 1402 }))
  await Promise.all([onEndorse({ iSkillId: 10348 }), onEndorse({ iSkillId: 10348 })])
  expect(site.asked('vtresume/endorse')).toHaveLength(1)
})
