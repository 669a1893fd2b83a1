import { expect, it, onTestFinished } from 'vitest'
import { mockSite } from '../../../site/testing'
import { updatePerms } from '@/global/session/permissions'
import { $viewer } from '@/global/session/viewer'
import { Classified } from './classified'
import { ClassifiedActions } from './classified-actions'

const all = ['edit', 'photo', 'delete']

it.each([
  [
    'another member, whatever they can do with their own listings',
    { iUserId: 2, bCanEdit: true },
    all,
    'Share, Report',
  ],
  ['the seller', { iUserId: '1' }, all, 'Share, Edit Listing, Close Listing, Add Photos, Delete Listing'],
  ['the seller of a closed listing', { iUserId: 1, bIsClosed: '1' }, ['edit'], 'Share, Edit Listing, Open Listing'],
  ['a seller without the permission to edit', { iUserId: 1 }, ['photo', 'delete'], 'Share, Add Photos, Delete Listing'],
])('offers the right actions to %s', async (_who, fields, allowed, texts) => {
  $viewer.set({ iUserId: 1 })
  onTestFinished($viewer.reset)
  const reply = Object.fromEntries(allowed.map(action => [`classified.${action}`, 1]))
  mockSite().next('core/allows', { reply })
  await updatePerms()
  const actions = new ClassifiedActions(Classified.from(fields), () => {}).getActions()
  const shown = actions.filter(action => !('show' in action) || action.show)
  expect(shown.map(({ text }) => text).join(', ')).toBe(texts)
})
