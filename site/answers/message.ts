import { now } from '../content/days.ts'
import { groupsOf } from '../content/groups.ts'
import { allConversationsOf, conversationsOf, type SiteConversation, type SiteMail } from '../content/messages.ts'
import { photosOf } from '../content/photos.ts'
import { drop, getPage, isFound, requireItem, type SitePart, toMarkup } from '../site.ts'

const message: SitePart = site => {
  const mail = allConversationsOf(site)
  const withConversation = requireItem(({ iConversationId, iItemId }) =>
    conversationsOf(site).find(({ id }) => id === Number(iConversationId ?? iItemId)),
  )
  const serializeMember = (id: number) => {
    const { iUserId, sFullName, imgIcon } = site.member(id)!
    return { iUserId, sFullName, sUserImage: imgIcon }
  }
  const serializeConversation = (last: SiteMail, { id, title, members, isRead, canReply }: SiteConversation) => {
    const { sFullName, imgIcon } = site.member(last.by)!
    return {
      iConversationId: id,
      sTitle: title,
      sBody: last.sBody,
      iOwnerId: last.by,
      sOwnerFullName: sFullName,
      sOwnerImage: imgIcon,
      bIsRead: isRead.get(site.me.iUserId),
      bCanReply: canReply,
      aRecipients: members.map(serializeMember),
      iTimeStamp: last.iTimeStamp,
    }
  }

  const createAttachment = ({ type, photo_id, uri, title, description, thumb }: Record<string, any>) => {
    if (type !== 'photo')
      return { sType: 'core_link', sTitle: title, sDescription: description, sUrl: thumb, sLink_Url: uri }
    const { iPhotoId, sTitle, url } = photosOf(site).photos.find(photo => photo.iPhotoId === photo_id)!
    return { sType: 'album_photo', iId: iPhotoId, sTitle, sUrl: url }
  }
  const addMessage = (conversation: SiteConversation, by: number, { sText, attachmentData }: Record<string, any>) => {
    drop(mail, conversation)
    mail.unshift(conversation)
    conversation.messages.push({
      iMessageId: site.newId(),
      by,
      sBody: toMarkup(sText),
      iTimeStamp: now(),
      ...(attachmentData && { aAttachments: createAttachment(attachmentData) }),
    })
    for (const member of conversation.members) conversation.isRead.set(member, member === by)
  }

  return {
    requests: {
      'message/fetch': ({ data, me }) => {
        const isSent = data.filter === 'sent'
        const found = conversationsOf(site).flatMap(conversation => {
          const last = conversation.messages.findLast(({ by }) => (by === me.iUserId) === isSent)
          return last && isFound(data.sSearch, conversation.title, last.sBody)
            ? [serializeConversation(last, conversation)]
            : []
        })
        return getPage(found, data.iPage, data.iAmountOfMessage)
      },
      'message/conversation_detail': withConversation(conversation =>
        serializeConversation(conversation.messages[0]!, conversation),
      ),
      'message/detail': withConversation(conversation => {
        conversation.isRead.set(site.me.iUserId, true)
        return conversation.messages.map(({ by, ...message }) => {
          const { iUserId, sFullName, imgIcon: sImage } = site.member(by)!
          return { ...message, iUserId, sFullName, sImage }
        })
      }),
      'message/compose': ({ data, me }) => {
        // A message to all members of a group has the group's id in place of theirs.
        const group = data.sParentType === 'group' && groupsOf(site).find(({ id }) => id === Number(data.iParentId))
        const recipients = group ? group.members : data.sUserIds.split(',').map(Number)
        const members = [...new Set([me.iUserId, ...recipients])].filter(site.member, site)
        const conversation = { members, messages: [], isRead: new Map(), canReply: true }
        mail.unshift({ id: site.newId(), title: toMarkup(data.sSubject), ...conversation })
        addMessage(mail[0]!, me.iUserId, data)
        return { message: 'Your message has been sent.' }
      },
      'message/reply': withConversation((conversation, { data, me }) => addMessage(conversation, me.iUserId, data)),
      'message/delete': withConversation(({ isRead }) => void isRead.delete(site.me.iUserId)),
    },
  }
}

export default message
