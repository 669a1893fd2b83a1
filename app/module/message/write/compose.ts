import { Form } from '@/global/base/form/form'
import { Loader } from '@/global/base/load/loader'
import type { Reply } from '@/global/request/reply'
import { firstText, isSameId, readInteger } from '@/global/request/values'
import { isEmpty } from '@/global/text/validator'
import type { Attachments } from '@/module/attachment/attachments'
import RecipientField from './recipient-field.vue'
import { Recipients } from './recipients'

/** What the address of a new message tells about it. */
export interface ComposeStart {
  /** A member or a group becomes the recipient; any other item is what the message is about. */
  sItemType?: string
  /** The package that knows what the message is about, such as a business page; its owner becomes the recipient. */
  sModule?: string
  iItemId?: string
  sName?: string
}

function getRecipients({ sItemType = '', sModule, iItemId, sName = '' }: ComposeStart): Recipients {
  const isKnown = !!sModule || ['user', 'group'].includes(sItemType)
  return new Recipients(isKnown ? [{ id: iItemId, name: sName }] : [], isKnown && sItemType !== 'user')
}

/**
 * Anybody can write a link to a new message that gives their own number the name of somebody else. The site knows who it
 * is.
 */
export async function nameRecipient(to: Recipients, { sItemType, iItemId }: ComposeStart): Promise<void> {
  if (!to.chosen.length) return
  const id = readInteger(iItemId)
  const [api, data] =
    sItemType === 'group' ? ['group/detail', { iGroupId: id, fields: 'id,title' }] : ['user/detail', { iUserId: id }]
  const take = ({ sTitle }: Reply) => {
    for (const recipient of to.chosen)
      if (isSameId(recipient.id, iItemId)) recipient.name = firstText(sTitle, recipient.name)
  }
  await new Loader(api, data, { isPart: true, quiet: true, take }).load()
}

function getSubject({ sItemType, sModule, iItemId }: ComposeStart): object {
  if (sModule) return { sModule }
  return sItemType && sItemType !== 'user' ? { sParentType: sItemType, iParentId: iItemId } : {}
}

export const composeMessage = (start: ComposeStart, attachments: Attachments) =>
  new Form({
    title: 'Compose',
    button: 'Send',
    data: { to: getRecipients(start), sSubject: '', sText: '', attachments },
    fields: ({ to }) => [
      {
        name: 'to',
        label: 'To',
        kind: RecipientField,
        // The member is still looking for a name, and doesn't want to send yet.
        check: () => !!to.typed || (!to.chosen.length && 'Please choose a recipient'),
      },
      {
        name: 'sSubject',
        label: 'Subject',
        placeholder: 'Subject',
        check: text => isEmpty(text) && 'Please enter the subject',
        show: !to.typed,
      },
      {
        name: 'sText',
        label: 'Message',
        placeholder: 'Message',
        kind: 'long',
        input: { rows: 6 },
        check: text => isEmpty(text) && 'Please enter the message',
        show: !to.typed,
      },
    ],
    api: 'message/compose',
    body: ({ to, sSubject, sText }) => ({
      sUserIds: (to as Recipients).chosen.map(({ id }) => readInteger(id)).join(),
      sSubject: sSubject.trim(),
      sText: sText.trim(),
      ...getSubject(start),
    }),
    beforeSending: attachments.finish,
    sending: { via: attachments.sendAlong('message/compose', 'attachmentData') },
    next: '#/app/messages/sent',
  })
