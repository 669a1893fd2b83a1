import type { SiteMember } from '../content/members.ts'
import { relationsOf } from '../content/relations.ts'
import { drop, getPage, type Handler, refuse, type SitePart } from '../site.ts'

const people = [
  { key: 'everyone', val: 'Everyone' },
  { key: 'registered', val: 'All Members' },
  { key: 'network', val: 'Friends &amp; Networks' },
  { key: 'member', val: 'Friends Only' },
  { key: 'owner', val: 'Only Me' },
]

const activities = {
  user_cover: 'When I change my cover photo',
  friends: 'When I become friends with another member',
  goal_new: 'When I set myself a new goal',
  goal_milestone: 'When I complete a task, also one that I have taken over from a plan or share with my team',
  comment: 'When I comment on an article',
  network_join: 'When I join a network',
}

const alerts = {
  General: {
    friend_request: 'When I receive a friend request',
    liked: 'When people like what I post',
    message_new: 'When I receive a message',
  },
  'Goals &amp; Teams': {
    goal_partner: 'When a success partner writes to me about one of my goals',
    goal_team: 'When somebody joins my team',
  },
}

/** A member's settings. For lists of options, the site stores the keys of the selected ones. */
const setting: SitePart = site => {
  const { blocked, rows } = relationsOf(site)
  let published = ['friends', 'goal_new', 'comment']
  let alerted = ['friend_request', 'message_new', 'goal_team']

  const toOptions = (texts: Record<string, string>, selected: string[]) =>
    Object.entries(texts).map(([key, val]) => ({ key, val, checked: selected.includes(key) }))

  const changeSettings = (me: SiteMember, fields: object) => {
    me.setting = { ...me.setting, ...fields }
    return { result: { setting: me.setting } }
  }

  /** Creates a handler that returns the options of a setting for GET requests, and saves the selected one otherwise. */
  const createOptionsHandler =
    (options: string, field: string, name: string): Handler =>
    ({ method, data, me }) => {
      if (method === 'GET') return { form: { [options]: people } }
      const key = data[field]
      return changeSettings(me, { [name]: key, ['s' + name]: people.find(option => option.key === key)?.val })
    }

  return {
    requests: {
      'setting/general_email': ({ data, me }) => {
        if (site.members.some(other => other !== me && other.sEmail === data.sEmail))
          return refuse('Somebody else uses this email address.')
        me.sEmail = data.sEmail
        return changeSettings(me, { email: data.sEmail })
      },
      'setting/general_timezone': ({ data: { sTimezone }, me }) =>
        changeSettings(me, { timezone: sTimezone, sTimezone: sTimezone.replace(/.*\//, '').replace('_', ' ') }),
      'setting/general_locale': ({ data: { sLocale, locale }, me }) => changeSettings(me, { sLocale, locale }),
      'user/change_password': ({ data, me }) => {
        if (data.sOldPassword !== me.sPassword) return refuse('Your old password did not match.')
        me.sPassword = data.sNewPassword
      },
      'setting/privacy_view': createOptionsHandler('privacy_options', 'sPrivacy', 'auth_view'),
      'setting/privacy_comment': createOptionsHandler('comment_options', 'sComment', 'auth_comment'),
      'setting/privacy_activity': ({ method, data }) => {
        if (method === 'GET') return { form: { publishTypes_options: toOptions(activities, published) } }
        published = data.checkedValues
      },
      'setting/privacy_browse': ({ data: { search }, me }) => changeSettings(me, { search }),
      'setting/notification': ({ method, data }) => {
        if (method === 'GET')
          return Object.entries(alerts).map(([label, texts]) => ({ label, options: toOptions(texts, alerted) }))
        alerted = data.checkedValues
      },
      'setting/get_blocked_users': ({ data }) =>
        getPage(
          rows(({ iUserId }) => blocked.has(iUserId)),
          data.iPage,
          10,
        ),
      'user/deleteAccount': ({ me }) => {
        drop(site.members, me)
        site.former.push(me)
        for (const [token, member] of site.sessions) if (member === me) site.sessions.set(token, undefined)
      },
    },
  }
}

export default setting
