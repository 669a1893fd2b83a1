import type { Query } from '@/global/base/list/paging'
import { isSet } from '@/global/base/item/values'
import type { HttpSettings } from '@/global/request/http'
import { $viewer } from '@/global/session/viewer'
import { $site } from '@/settings/site'

interface Offer {
  text: string
  status: string
}

/** What one kind of chat server differs in from another. What the device keeps, and the addresses, begin with the name. */
export interface ChatKind {
  name: string
  /** Where its requests go, if not to the site's own. */
  at?: HttpSettings['at']
  /** The partners, and what is asked for along with a search. */
  list: { api: string; data: () => Query }
  /** The order by presence. One without a rank stands beside any other. */
  getRank: (status: string) => number | undefined
  ignoresCase?: true
  /** A conversation has a screen of its own. Others lie over the list. */
  hasScreens?: true
  /** How the member appears to others. */
  status: {
    first: string
    /** Its name in replies. */
    field: string
    get: { api: string; data?: () => object }
    set: { api: string; data: (status: string) => object }
    getOffers: (status: string) => Offer[]
    /** Asked for as long as the app runs, and not just while the list is open. */
    isFollowed?: true
    /** Told to the server when the chat starts. */
    isAnnounced?: true
  }
}

const presences = ['available', 'away', 'busy', 'invisible', 'offline']
const getPresence = (status: string) => {
  const rank = presences.indexOf(status)
  return rank < 0 ? undefined : rank
}
const getMember = () => ({ user_id: $viewer.get('iUserId') })
const list = { api: 'chat/getchatlist', data: () => ({ sAction: 'all', ...getMember() }) }
const set = { api: 'chat/changestatus', data: (sStatus: string) => ({ sStatus, ...getMember() }) }

export const chat: ChatKind = {
  name: 'chat',
  list,
  getRank: status => Number(status !== 'online'),
  status: {
    first: 'online',
    field: 'sStatus',
    get: { api: 'chat/getstatus', data: getMember },
    set,
    getOffers: status => [
      status === 'online' ? { text: 'Offline', status: 'offline' } : { text: 'Online', status: 'online' },
    ],
    isFollowed: true,
  },
}

export const cometchat: ChatKind = {
  name: 'cometchat',
  at: $site.getCometchatApiUrl,
  list,
  getRank: getPresence,
  status: {
    first: 'available',
    field: 'sStatus',
    get: { api: 'chat/pingStatus', data: getMember },
    set,
    getOffers: () => [
      { text: 'Available', status: 'available' },
      { text: 'Busy', status: 'busy' },
      { text: 'Invisible', status: 'invisible' },
      { text: 'Offline', status: 'offline' },
    ],
    isAnnounced: true,
  },
}

/** The request that changes the status also takes the member's identity on the chat server, which the client adds. */
export const vtchat: ChatKind = {
  name: 'vtchat',
  list: { api: 'vtchat/getFriendList', data: () => ({}) },
  getRank: getPresence,
  ignoresCase: true,
  hasScreens: true,
  status: {
    first: '0',
    field: 'iIsGoOnline',
    get: { api: 'vtchat/pingStatus' },
    set: { api: 'vtchat/updateStatusGoOnline', data: status => ({ iStatus: Number(status) }) },
    getOffers: status => [isSet(status) ? { text: 'Go Offline', status: '0' } : { text: 'Go Online', status: '1' }],
  },
}
