import { now } from '../../content/days.ts'
import { toPerson } from '../../content/members.ts'
import { emoticons, type SiteMessage, type SiteThread, talkOf } from '../../content/talk.ts'
import { type Call, drop, ensureMarkup, requireItem, type SitePart, toMarkup } from '../../site.ts'

function formatTimeAgo(time: number): string {
  const minutes = Math.round((now() - time) / 60)
  const [count, unit] =
    minutes < 60 ? [minutes, 'minute'] : minutes < 1440 ? [minutes / 60, 'hour'] : [minutes / 1440, 'day']
  const rounded = Math.round(count)
  return rounded ? `${rounded} ${unit}${rounded === 1 ? '' : 's'} ago` : 'just now'
}

const discussion: SitePart = site => {
  const { threads, find, findMessage } = talkOf(site)
  const withThread = requireItem(({ iId, seriesId }) => find(seriesId ?? iId))
  const withMessage = requireItem(({ iId }) => findMessage(iId))

  const markSeen = ({ messages, seen }: SiteThread, { me }: Call) => void seen.set(me.iUserId, messages.at(-1)?.id ?? 0)
  const getMessagePage = ({ messages }: SiteThread, { data }: Call) =>
    messages.filter(({ id }) => !Number(data.iMaxId) || id < Number(data.iMaxId)).slice(-data.iLimit)
  const addMessage = (thread: SiteThread, { me }: Call, body: string) => {
    const message = { id: site.newId(), by: me.iUserId, body, time: now() }
    thread.messages.push(message)
    thread.seen.set(me.iUserId, message.id)
    return message
  }

  const serializeMessage = ({ id, by, body, time }: SiteMessage) => {
    const { sTitle: user_title, imgIcon: user_photo } = site.member(by)!
    return { id, body, user_title, user_photo, timestamp: formatTimeAgo(time), canEdit: by === site.me.iUserId }
  }
  const serializePost = ({ id: iActionId, by, body: sContent, time: iTimeStamp }: SiteMessage) => ({
    iActionId,
    sContent,
    iTimeStamp,
    user: toPerson(site.member(by)!),
    isOwner: by === site.me.iUserId,
  })

  return {
    requests: {
      'goal/discussionRecent': ({ data, me }) =>
        threads
          .filter(
            ({ type, members, messages }) => type !== 'goal_series' && members.includes(me.iUserId) && messages.length,
          )
          .filter(({ type }) => data.type === 'recent' || (type === 'user') === (data.type === 'people'))
          .sort((a, b) => b.messages.at(-1)!.time - a.messages.at(-1)!.time)
          .map(({ id, type, title, photo: url, messages, seen }) => {
            const last = messages.at(-1)!
            const is_seen = last.id <= (seen.get(me.iUserId) ?? 0)
            return { id, type, title, url, is_seen, last_cmt: last.body, timestamp: formatTimeAgo(last.time) }
          }),

      'goal/discussionUserFetch': withThread((thread, call) => {
        markSeen(thread, call)
        return getMessagePage(thread, call).map(serializeMessage)
      }),
      'goal/discussionGetNew': withThread((thread, call) => {
        markSeen(thread, call)
        return thread.messages.filter(({ id }) => id > Number(call.data.iLastId)).map(serializeMessage)
      }),
      'goal/discussionAdd': withThread((thread, call) =>
        serializeMessage(addMessage(thread, call, toMarkup(call.data.sBody))),
      ),
      'goal/checkpointTeamDetailFetch': withThread((thread, call) => {
        markSeen(thread, call)
        return getMessagePage(thread, call).map(serializePost)
      }),
      'goal/postCheckpoint': withThread((thread, call) => serializePost(addMessage(thread, call, call.data.sBody))),

      'goal/discussionDelete': withMessage(({ thread, message }) => drop(thread.messages, message)),
      'goal/actionItem': withMessage(({ message: { body } }) => ({ body })),
      'goal/actionSave': withMessage(({ message }, { data }) => void (message.body = ensureMarkup(data.sBody))),
      'goal/emoticons': () => emoticons,
    },
  }
}

export default discussion
