import type { Query } from '@/global/base/list/paging'
import { type Id, isSet, readList } from '@/global/request/values'
import type { English } from '@/global/language/language'
import type { HttpSettings } from '@/global/request/http2'
import { $viewer } from '@/global/session/viewer'
import { $site } from '@/settings/site'

interface Offer {
  text: English
  status: string
}

/** How one kind of chat differs from another. Its addresses and what the device stores begin with `name`. */
export interface ChatKind {
  name: string
  /** Where its requests go, if not to the site's own. */
  at?: HttpSettings['at']
  /** The partners, and what is asked for along with a search. */
  list: { api: string; data: () => Query }
  /** The messages with a partner, in their order. `identity` is what the chat's own server knows the member by. */
  thread: {
    api: string
    data: (partner: Id, identity: object) => Query
    getRows?: (reply: any) => unknown
    /** Only the newest ones can be had. What was said in the last days comes in another way. */
    past?: { api: string; data: (partner: Id, identity: object) => Query }
  }
  /** The place of a status in the list, if it has one. */
  getRank: (status: string) => number | undefined
  ignoresCase?: true
  /** Conversations have screens of their own. Those of other chats open over the list. */
  hasScreens?: true
  /** How the member appears to others. */
  status: {
    first: string
    replyField: string
    get: { api: string; data?: () => object }
    set: { api: string; data: (status: string) => object }
    getOffers: (status: string) => Offer[]
    /** The status is asked for all the time, not only while the list is open. */
    isAlwaysAsked?: true
    isSentAtStart?: true
  }
}

const presences = ['available', 'away', 'busy', 'invisible', 'offline']
const getPresence = (status: string) => {
  const rank = presences.indexOf(status)
  return rank < 0 ? undefined : rank
}
const getMember = () => ({ user_id: $viewer.get('iUserId') })
const list = { api: 'chat/getchatlist', data: () => ({ sAction: 'all', ...getMember() }) }
const getThread = (sItemType: string) => ({
  api: 'chat/getmessages',
  data: (iItemId: Id) => ({ iMessageAmount: 10, iItemId, sItemType, sAction: 'more', ...getMember() }),
})
const set = { api: 'chat/changestatus', data: (sStatus: string) => ({ sStatus, ...getMember() }) }

export const chat: ChatKind = {
  name: 'chat',
  list,
  thread: getThread('chat'),
  getRank: status => Number(status !== 'online'),
  status: {
    first: 'online',
    replyField: 'sStatus',
    get: { api: 'chat/getstatus', data: getMember },
    set,
    getOffers: status => [
      status === 'online' ? { text: 'Offline', status: 'offline' } : { text: 'Online', status: 'online' },
    ],
    isAlwaysAsked: true,
  },
}

export const cometchat: ChatKind = {
  name: 'cometchat',
  at: $site.getCometchatApiUrl,
  list,
  thread: getThread('cometchat'),
  getRank: getPresence,
  status: {
    first: 'available',
    replyField: 'sStatus',
    get: { api: 'chat/pingStatus', data: getMember },
    set,
    getOffers: () => [
      { text: 'Available', status: 'available' },
      { text: 'Busy', status: 'busy' },
      { text: 'Invisible', status: 'invisible' },
      { text: 'Offline', status: 'offline' },
    ],
    isSentAtStart: true,
  },
}

/** The messages of a reply from `vtchat`, in their order. */
export const readMessages = (reply: any) => readList(reply.aMoreMessages || reply.aMessages)

/** What was said with a partner in a certain time. */
export const past = {
  api: 'vtchat/getOldConversation',
  data: (iUserId: Id, identity: object, sType = 'week') => ({
    action: 'getOldConversation',
    sType,
    ...identity,
    iUserId,
  }),
}

/** The request that changes the status also takes the member's identity on the chat server, which the client adds. */
export const vtchat: ChatKind = {
  name: 'vtchat',
  list: { api: 'vtchat/getFriendList', data: () => ({}) },
  thread: {
    api: 'vtchat/threadInfo',
    data: (iFriendId, identity) => ({
      action: 'threadInfo',
      iReceiver: 0,
      iMessageId: 0,
      iNew: 0,
      ...identity,
      iFriendId,
    }),
    getRows: readMessages,
    past,
  },
  getRank: getPresence,
  ignoresCase: true,
  hasScreens: true,
  status: {
    first: '0',
    replyField: 'iIsGoOnline',
    get: { api: 'vtchat/pingStatus' },
    set: { api: 'vtchat/updateStatusGoOnline', data: status => ({ iStatus: Number(status) }) },
    getOffers: status => [isSet(status) ? { text: 'Go Offline', status: '0' } : { text: 'Go Online', status: '1' }],
  },
}
