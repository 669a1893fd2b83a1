import { chatsOf, type SiteChatMessage } from '../content/chats.ts'
import { now } from '../content/days.ts'
import { addPrefix, type Handler, type SitePart } from '../site.ts'

/**
 * The chats "chat" and "cometchat", which the app polls for new messages. "chat" only tells whether a member is online,
 * "cometchat" also whether they are busy or away.
 */
const chat: SitePart = site => {
  const { messages, between, write, statuses, partnersOf } = chatsOf(site)
  const start = now()
  const serializeMessage = ({ id: iMessageId, from: iSenderId, text: sMessage, time: iTimestamp }: SiteChatMessage) => {
    const { imgIcon: sSenderImage } = site.member(iSenderId)!
    return { iMessageId, iSenderId, sSenderImage, sMessage, iTimestamp }
  }

  const createChatHandlers = (toStatus: (status: string) => string): Record<string, Handler> => {
    const getStatus: Handler = ({ me }) => ({ sStatus: toStatus(statuses.get(me.iUserId)!) })
    return {
      getchatlist: ({ me }) =>
        partnersOf(me.iUserId).map(({ iUserId: iItemId, sFullName, imgIcon: sImage }) => ({
          iItemId,
          sFullName,
          sImage,
          sStatus: toStatus(statuses.get(iItemId)!),
        })),
      getmessages: ({ data, me }) =>
        between(me.iUserId, data.iItemId)
          .filter(({ id, kind }) => kind !== 'sticker' && (!Number(data.iMaxId) || id < Number(data.iMaxId)))
          .slice(-data.iMessageAmount)
          .map(serializeMessage),
      sendmessage: ({ data, me }) =>
        serializeMessage(write({ from: me.iUserId, to: Number(data.iItemId), text: data.sMessage })),
      ping: ({ data, me }) => ({
        iLastTimeStamp: now(),
        // `iLastTimeStamp` is in whole seconds. Messages from the same second are sent again, because some may have arrived
        // after the last ping. The app ignores those that it already has.
        aNewMessages: messages
          .filter(({ to, time }) => to === me.iUserId && time >= (data.iLastTimeStamp ?? start))
          .map(serializeMessage),
      }),
      changestatus: call => {
        statuses.set(call.me.iUserId, String(call.data.sStatus))
        return getStatus(call)
      },
      getstatus: getStatus,
      pingStatus: getStatus,
    }
  }

  return {
    requests: {
      ...addPrefix(
        'chat/',
        createChatHandlers(status => (/available|away|busy|online/.test(status) ? 'online' : 'offline')),
      ),
      ...addPrefix(
        'cometchat/chat/',
        createChatHandlers(status => status),
      ),
    },
  }
}

export default chat
