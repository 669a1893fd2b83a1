import { expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import { router } from '@/global/navigation/router'
import blogForm from './blog-form'

const newEntry = {
  sTitle: ' ',
  sBody: 'Tea',
  iCategoryId: 1,
  iDraft: 0,
  sAuthView: 'everyone',
  sAuthComment: 'everyone',
  iSearch: 1,
}
/** What the stand-in has as entry 902. */
const entry902 = {
  iEntryId: '902',
  sTitle: 'Soup & patience',
  sBody: expect.stringMatching(/^<p>Start .*<b>Slowly\.<\/b>/),
  iCategoryId: 2,
  iDraft: 0,
  sAuthView: 'everyone',
  sAuthComment: 'friends',
}

it.each([
  ['a new entry', {}, 'create', undefined, { sTitle: ' ', sBody: 'Tea' }, newEntry],
  [
    'a draft where there is nothing to choose',
    {},
    'create',
    { categoryOptions: [], viewOptions: false },
    { sTitle: ' ', sBody: 'Tea', iDraft: 1 },
    { ...newEntry, iCategoryId: '', iDraft: 1, sAuthView: '', sAuthComment: '' },
  ],
  ['an entry that nobody has touched', { id: '902' }, 'edit', undefined, {}, entry902],
])('sends %s', async (_what, props, request, reply, entered, sent) => {
  const site = mockSite()
  if (reply) site.next('blog/formadd', { reply })
  const { alert } = mockDialogs()
  const push = vi.spyOn(router, 'push').mockResolvedValue()
  const form = blogForm.make(props)
  await expect.poll(() => form.isReady).toBe(true)
  const { sTitle } = form.data
  form.data.sTitle = ''
  await form.save()
  expect(alert).toHaveBeenCalledWith("Title is required and can't be empty")
  Object.assign(form.data, { sTitle }, entered)
  await form.save()
  expect(site.asked(`blog/${request}`)).toEqual([sent])
  expect(push).toHaveBeenCalledWith('/app/blogs/my')
})
