import type { Query } from '@/global/base/list/paging'
import { type Id, isSet, readList } from '@/global/request/values'
import type { English } from '@/global/language/language'
import type { HttpSettings } from '@/global/request/http2'
import { $viewer } from '@/global/session/viewer'
import { $site } from '@/settings/site'

/** The fields by which the server of `vtchat` knows the member. The other chats know them by the session's token. */
export interface ChatIdentity {
  sUserIdHash?: string
}

interface StatusOffer {
  text: English
  status: string
}

/** What differs between the three kinds of chat. The paths of a chat's screens and its storage keys begin with `name`. */
export interface ChatKind {
  name: string
  /** Builds the addresses of its requests, if they aren't the site's usual ones. */
  toUrl?: HttpSettings['toUrl']
  /** The request for the list of partners. */
  list: { api: string; data: () => Query }
  /** The request for the latest messages with a partner, oldest first. */
  thread: {
    api: string
    data: (partner: Id, identity: ChatIdentity) => Query
    getRows: (reply: any) => unknown
    /**
     * The server sends only the latest page. If the member wants older messages, the app loads those of the last week
     * with `historyRequest`.
     */
    isShort?: true
  }
  /** The server reports each message over a web socket. Without this, the app asks for new messages every five seconds. */
  hasSocket?: true
  /** Returns the rank of a status. Partners with a lower rank come first in the list. Undefined for an unknown status. */
  getRank: (status: string) => number | undefined
  /** Names are sorted without regard to upper and lower case. */
  ignoresCase?: true
  /** Each conversation has a screen of its own. Without this, conversations open in a window over the list of partners. */
  hasScreens?: true
  /** How the member appears to others. */
  status: {
    /** The status until the server has sent the real one. */
    first: string
    /** The field of a response that holds the status. */
    replyField: string
    get: { api: string; data?: () => object }
    set: { api: string; data: (status: string) => object }
    /** Returns the statuses that the member can choose, depending on the present one. */
    getOffers: (status: string) => StatusOffer[]
    /** The app requests the member's status every 30 seconds, not only while the list of partners is open. */
    isPolled?: true
    /** Each start of the app sets the status on the server to `first`. */
    isResetAtStart?: true
  }
}

const presenceRanks: Record<string, number> = { available: 0, away: 1, busy: 2, invisible: 3, offline: 4 }
const getPresenceRank = (status: string) => presenceRanks[status]
const getUserQuery = () => ({ user_id: $viewer.get('iUserId') })

// These requests are the same for `chat` and `cometchat`.
const list = { api: 'chat/getchatlist', data: () => ({ sAction: 'all', ...getUserQuery() }) }
const toThreadRequest = (chatName: string) => ({
  api: 'chat/getmessages',
  data: (iItemId: Id) => ({ iMessageAmount: 10, iItemId, sItemType: chatName, sAction: 'more', ...getUserQuery() }),
  getRows: (reply: unknown) => reply,
})
const set = { api: 'chat/changestatus', data: (sStatus: string) => ({ sStatus, ...getUserQuery() }) }

export const chat: ChatKind = {
  name: 'chat',
  list,
  thread: toThreadRequest('chat'),
  getRank: status => (status === 'online' ? 0 : 1),
  status: {
    first: 'online',
    replyField: 'sStatus',
    get: { api: 'chat/getstatus', data: getUserQuery },
    set,
    getOffers: status => [
      status === 'online' ? { text: 'Offline', status: 'offline' } : { text: 'Online', status: 'online' },
    ],
    isPolled: true,
  },
}

export const cometchat: ChatKind = {
  name: 'cometchat',
  toUrl: $site.getCometchatApiUrl,
  list,
  thread: toThreadRequest('cometchat'),
  getRank: getPresenceRank,
  status: {
    first: 'available',
    replyField: 'sStatus',
    get: { api: 'chat/pingStatus', data: getUserQuery },
    set,
    getOffers: () => [
      { text: 'Available', status: 'available' },
      { text: 'Busy', status: 'busy' },
      { text: 'Invisible', status: 'invisible' },
      { text: 'Offline', status: 'offline' },
    ],
    isResetAtStart: true,
  },
}

/** The messages of a reply from `vtchat`, oldest first. */
export const readVtchatMessages = (reply: any) => readList(reply.aMoreMessages || reply.aMessages)

/** The request for the messages with a partner in a certain period, such as the last week. Only for `vtchat`. */
export const historyRequest = {
  api: 'vtchat/getOldConversation',
  data: (iUserId: Id, identity: ChatIdentity, sType = 'week') => ({
    action: 'getOldConversation',
    sType,
    ...identity,
    iUserId,
  }),
}

/**
 * The chat with a server of its own. The client adds the member's id on that server to the request `status.set`. The status
 * is "1" for online and "0" for offline.
 */
export const vtchat: ChatKind = {
  name: 'vtchat',
  list: { api: 'vtchat/getFriendList', data: () => ({}) },
  thread: {
    api: 'vtchat/threadInfo',
    // The three zeros are a fixed part of this request.
    data: (iFriendId, identity) => ({
      action: 'threadInfo',
      iReceiver: 0,
      iMessageId: 0,
      iNew: 0,
      ...identity,
      iFriendId,
    }),
    getRows: readVtchatMessages,
    isShort: true,
  },
  hasSocket: true,
  getRank: getPresenceRank,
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
