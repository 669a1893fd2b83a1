import { expect, it, onTestFinished } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import { filterShown } from '@/global/dialog/overlay'
import { $viewer } from '@/global/session/viewer'
import { Blog } from './blog'
import { BlogActions } from './blog-actions'

function make(fields: object) {
  $viewer.set({ iUserId: 1 })
  onTestFinished($viewer.reset)
  return new BlogActions(Blog.from({ iEntryId: 902, ...fields }), () => {})
}

const rights = { bCanEdit: true, bCanDelete: 1 }

it.each([
  ['to its author', { iUserId: '1', ...rights }, 'Edit Blog, Delete Blog'],
  ['to its author, a draft', { iUserId: 1, bIsDraft: 1, ...rights }, 'Publish, Edit Blog, Delete Blog'],
  ['to its author, whom the site lets change nothing', { iUserId: 1 }, ''],
  ['to a reader', { iUserId: 2, bIsDraft: true }, 'Subscribe, Report'],
  [
    'to a subscriber who looks after the site',
    { iUserId: 2, bIsSubscribed: '1', ...rights },
    'Unsubscribe, Report, Edit Blog, Delete Blog',
  ],
])('offers %s what they can do with an entry', (_who, fields, texts) => {
  const actions = filterShown(make(fields).getActions())
  expect(actions.map(({ text }) => text).join(', ')).toBe(texts)
})

it('subscribes to the author alone, and not when the site refuses', async () => {
  const site = mockSite()
  const { toast } = mockDialogs()
  const vm = make({ iUserId: 2 })
  const subscribe = () => {
    const action = vm.getActions()[0]!
    return 'run' in action && action.run()
  }
  site.next('blog/add_subscription', 'refuse')
  await subscribe()
  expect(vm.item.isSubscribe()).toBe(false)
  await subscribe()
  expect(site.asked('blog/add_subscription')).toEqual([{ iUserId: 2 }, { iUserId: 2 }])
  expect(toast).toHaveBeenCalledWith('You will hear of new entries.')
  expect(vm.getActions()[0]!.text).toBe('Unsubscribe')
})
