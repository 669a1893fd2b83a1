import { expect, it } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { toAddress } from '@/global/navigation/address'
import { router } from '@/global/navigation/router'
import { addPackage } from '@/global/navigation/routes'
import { restoreKeptForm } from '@/global/base/form/kept-form'
import { Attachments } from '@/module/attachment/attachments'
import message from '../main'
import { createMessageForm, loadRecipientName } from './compose'

addPackage(message)

/** Creates the form as the screen does, from the parts of an address. */
function open(...segments: unknown[]) {
  const { params } = router.resolve(toAddress('messages', 'add', ...segments).slice(1))
  const attachments = new Attachments()
  const form = createMessageForm(params, attachments)
  return { form, attachments, recipients: form.data.to }
}

it.each(['Ana', '', 'AC/DC', '100% <b>?#', 'user/5/Ana'])(
  'reads the name "%s" from each kind of address',
  async name => {
    const site = mockSite()
    mockDialogs()
    const about = { sParentType: 'group', iParentId: '3' }
    for (const [segments, isLocked, sent] of [
      [['user', 12], false, { sUserIds: '12' }],
      [['group', 3], true, { sUserIds: '3', ...about }],
      [['vtjobposting', 7, 12], true, { sUserIds: '12', sModule: 'vtjobposting' }],
    ] as const) {
      const { form, recipients } = open(...segments, name)
      expect(recipients).toMatchObject({ chosen: [{ name }], isLocked })
      Object.assign(form.data, { sSubject: ' Hi ', sText: ' Ho\n' })
      await form.save()
      expect(site.asked('message/compose').at(-1)).toEqual({ sSubject: 'Hi', sText: 'Ho', ...sent })
    }
  },
)

it.each([
  // The message goes to the member with the id 4.
  ['user', '4x', 'Priya Raman'],
  ['group', '42', 'Night owls &amp; late risers'],
])(
  'shows the name of the recipient that the site has, and not the one in the link: %s %s',
  async (sItemType, iItemId, name) => {
    mockSite()
    const { recipients } = open(sItemType, iItemId, 'Ana Prado')
    await loadRecipientName(recipients, { sItemType, iItemId })
    expect(recipients.chosen).toEqual([{ id: iItemId, name }])
  },
)

it('restores the attachment and the recipient, after whom others can be added', () => {
  const before = open('user', 12, 'Ana')
  before.attachments.attachmentItem = { sType: 'core_link', sLink: 'https://example.com' }
  const { form, attachments, recipients } = open()
  const values = JSON.parse(JSON.stringify(before.form.data))
  restoreKeptForm([], form.data, { changed: ['to', 'attachments'], values }, true)
  expect(attachments.attachmentItem).toEqual(before.attachments.attachmentItem)
  recipients.add({ id: 5, name: 'Marco' })
  expect(form.data.to).toMatchObject({ chosen: [{ name: 'Ana' }, { name: 'Marco' }], isFull: false })
})
