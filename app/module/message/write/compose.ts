import { Form } from '@/global/base/form/form'
import { Loader } from '@/global/base/load/loader'
import type { Reply } from '@/global/request/reply'
import { firstText, isSameId, readInteger } from '@/global/request/values'
import { isEmpty } from '@/global/text/validator'
import type { Attachments } from '@/module/attachment/attachments'
import RecipientField from './recipient-field.vue'
import { Recipients } from './recipients'

/** The parameters in the address of the screen for a new message. */
export interface ComposeStart {
  /** With "user" or "group", `iItemId` is the recipient. With any other type, it's the item that the message is about. */
  sItemType?: string
  /** The package of something, such as a business page, if the message goes to its owner. Then `iItemId` is the owner's id. */
  sModule?: string
  iItemId?: string
  sName?: string
}

/** If the address names a recipient, returns that one. Otherwise returns none, and the member chooses. */
function createRecipients({ sItemType = '', sModule, iItemId, sName = '' }: ComposeStart): Recipients {
  const isKnown = !!sModule || ['user', 'group'].includes(sItemType)
  if (!isKnown) return new Recipients([], false)
  const isLocked = sItemType !== 'user'
  return new Recipients([{ id: iItemId, name: sName }], isLocked)
}

/**
 * Replaces the recipient's name with the one that the site has. The name in the address can't be trusted, because anybody can
 * write a link with their own id and somebody else's name.
 */
export async function loadRecipientName(to: Recipients, { sItemType, iItemId }: ComposeStart): Promise<void> {
  if (!to.chosen.length) return
  const id = readInteger(iItemId)
  const updateName = ({ sTitle }: Reply) => {
    const recipient = to.chosen.find(({ id }) => isSameId(id, iItemId))
    if (recipient) recipient.name = firstText(sTitle, recipient.name)
  }
  const settings = { staysOnRefusal: true, quiet: true, onReply: updateName }
  const loader =
    sItemType === 'group'
      ? new Loader('group/detail', { iGroupId: id, fields: 'id,title' }, settings)
      : new Loader('user/detail', { iUserId: id }, settings)
  await loader.load()
}

/** Returns the fields of the request that name the item that the message is about, if any. */
function getItemFields({ sItemType, sModule, iItemId }: ComposeStart): object {
  if (sModule) return { sModule }
  return sItemType && sItemType !== 'user' ? { sParentType: sItemType, iParentId: iItemId } : {}
}

export const createMessageForm = (start: ComposeStart, attachments: Attachments) =>
  new Form({
    title: 'Compose',
    button: 'Send',
    // The form has `attachments` only to keep them with the texts if the member leaves the screen.
    data: { to: createRecipients(start), sSubject: '', sText: '', attachments },
    fields: ({ to }) => [
      {
        name: 'to',
        label: 'To',
        kind: RecipientField,
        // The message can't be sent while a name is being typed. `true` blocks it without an error message.
        validate: () => !!to.typed || (!to.chosen.length && 'Please choose a recipient'),
      },
      {
        name: 'sSubject',
        label: 'Subject',
        placeholder: 'Subject',
        validate: text => isEmpty(text) && 'Please enter the subject',
        show: !to.typed,
      },
      {
        name: 'sText',
        label: 'Message',
        placeholder: 'Message',
        kind: 'long',
        inputProps: { rows: 6 },
        validate: text => isEmpty(text) && 'Please enter the message',
        show: !to.typed,
      },
    ],
    api: 'message/compose',
    body: ({ to, sSubject, sText }) => ({
      sUserIds: (to as Recipients).chosen.map(({ id }) => readInteger(id)).join(),
      sSubject: sSubject.trim(),
      sText: sText.trim(),
      ...getItemFields(start),
    }),
    beforeSending: attachments.ensureAttachmentReady,
    sendOptions: { request: attachments.createSender('message/compose', 'attachmentData') },
    next: '#/app/messages/sent',
  })
