import { daysAgo } from '../content/days.ts'
import { conversationsOf } from '../content/messages.ts'
import { forSampleMember } from '../content/per-site.ts'
import { relationsOf } from '../content/relations.ts'
import { getPageById, type SitePart } from '../site.ts'

const kinds = [
  {
    sType: 'goal_push_taskalert',
    sItemType: 'goal',
    iItemId: 7,
    text: 'Your task “Buy running shoes” is due tomorrow.',
  },
  { sType: 'goal_todo_reminder', sItemType: 'goal', iItemId: 1, text: 'Have you planned your week?' },
  {
    sType: 'goal_self_examination',
    sItemType: 'goal',
    iItemId: 7,
    number_id: 1,
    text: 'A question for you: What would you do if you knew that you couldn’t fail?',
  },
  { sType: 'friend_accepted', sItemType: 'user', iItemId: 1, text: '{name} accepted your friend request.' },
  {
    sType: 'goal_discussion_commented',
    sItemType: 'goal_milestone',
    iItemId: 74,
    iGoalId: 7,
    text: '{name} commented on your task <a href="#">First 10 km without a break</a>: “You can do it!”',
  },
  {
    sType: 'goal_transformation',
    sItemType: 'channel_post',
    iItemId: 953,
    text: 'A new chapter is open: “Friends, witnesses &amp; the others”.',
  },
  {
    sType: 'comment_new',
    sItemType: 'channel_post',
    iItemId: 34,
    text: '{name} commented on your article <a href="#">Learning to sail at forty-three</a>.',
  },
  { sType: 'feed_comment', sItemType: 'activity_action', iItemId: 293, text: '{name} commented on your post.' },
]

const notification: SitePart = site => {
  const sample = Array.from({ length: 23 }, (_, i) => {
    const { text, ...kind } = kinds[i % kinds.length]!
    const member = site.members[1 + (i % (site.members.length - 1))]!
    const link = `<a href="/profile/${member.iUserId}">${member.sFullName}</a>`
    return {
      ...kind,
      iNotificationId: 900 - i,
      sMessage: text.replace('{name}', link),
      iTimeStamp: daysAgo(i / 3 + 0.1),
      ...(text.includes('{name}') && { user: { id: member.iUserId, img: member.imgIcon } }),
    }
  })
  let unread = forSampleMember(site, sample)

  return {
    requests: {
      'notification/update': () => ({
        iNumberOfFriendRequest: relationsOf(site).askedBy.size,
        iNumberOfMessage: conversationsOf(site).filter(({ isRead }) => !isRead.get(site.me.iUserId)).length,
        iNumberNotification: unread.length,
      }),
      'notification/fetch': ({ data }) => getPageById(unread, row => row.iNotificationId, data, data.iLimit),
      'notification/detail': ({ data }) => unread.find(row => row.iNotificationId === Number(data.iNotificationId)),
      'notification/makeread': ({ data }) => {
        unread = unread.filter(row => row.iNotificationId !== Number(data.iNotificationId))
      },
      'notification/markreadall': () => {
        unread = []
      },
      'device/register': () => ({}),
    },
  }
}

export default notification
