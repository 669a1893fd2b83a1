/**
 * A rule for where a notification or a push leads: one that has all of these `fields` leads to this `address`. In the
 * address, "{iGoalId}" stands for the value of that field.
 */
type Route = [fields: Record<string, string>, address: string]
type Fields = Record<string, any>

const plans = '#/app/goal/adopt-plan'
const note = '#/app/goal/milestone/note/{iGoalId}/{iItemId}'

/** The first route that matches is used, except if its address needs a field that is missing. */
const notificationRoutes: Route[] = [
  [{ sType: 'goal_discussion_commented', sItemType: 'goal_milestone' }, `${note}/0`],
  [{ sType: 'goal_discussion_to_mentor', sItemType: 'goal_milestone' }, `${note}/0`],
  [{ sType: 'goal_discussion_noted', sItemType: 'goal_milestone' }, `${note}/1`],
  [{ sType: 'goal_discussion_commented' }, '#/app/discussion/user/{discussion_id}/goal'],
  [{ sType: 'goal_partner_registered', sItemType: 'goal_invite_track' }, '#/app/goal/invite-partner/{iGoalId}'],
  [{ sType: 'goal_self_examination' }, '#/app/goal/journal/add/question/{number_id}'],
  [{ sType: 'friend_accepted' }, '#/app/{sItemType}/{user.id}'],
  [{ sType: 'goal_push_taskalert' }, '#/app/goal/{iItemId}'],
  [{ sType: 'goal_push_personal' }, '#/app/goal/{iItemId}'],
  [{ sType: 'goal_push_template' }, plans],
  [{ sType: 'goal_push_insight' }, '#/app/goal/insights'],
  [{ sType: 'goal_push_custom', page: 'pricing' }, plans],
  [{ sType: 'goal_push_custom', page: 'adopt-template' }, plans],
  [{ sType: 'goal_push_custom', page: 'personal_goal' }, '#/app/goal/my-goals'],
  [{ sType: 'goal_push_custom', page: 'article' }, '#/app/goal/insight/{iItemId}'],
  [{ sType: 'goal_push_custom', page: 'roadmap' }, '#/app/roadmaps'],
  [{ sType: 'goal_push_custom', page: 'checkpoint' }, '#/app/checkpoints'],
  [{ sType: 'goal_todo_reminder' }, '#/app/goals'],
  [{ sType: 'goal_team' }, '#/app/team_goal/{iItemId}'],
  // Only for a notification that has both fields.
  [{}, '#/app/{sResourceType}/{iResourceId}'],
  [{ sItemType: 'forum_post' }, '#/app/{oParent.type}/{oParent.id}'],
  [{ sItemType: 'vtforum_post' }, '#/app/{oParent.type}/{oParent.id}'],
  [{ sItemType: 'vtresume_recommendation' }, '#/app/vtresume_resume/{oSubject.id}'],
  [{ sItemType: 'channel_post', sType: 'goal_transformation' }, '#/app/transformation/{iItemId}'],
  [{ sItemType: 'channel_post' }, '#/app/goal/clipboard/{iItemId}'],
  [{}, '#/app/{sItemType}/{iItemId}'],
]

/** A push has other fields than a notification, and the same type may lead elsewhere. */
const pushRoutes: Route[] = [
  [{ sType: 'chat' }, '#/app/{chat_module}/{iId}'],
  [{ sType: 'goal_team' }, '#/app/discussion/user/{iDiscussionId}/goal_team'],
  [{ sType: 'goal_discussion' }, '#/app/discussion/user/{iDiscussionId}/user'],
  [{ sType: 'channel_post', type: 'goal_transformation' }, '#/app/transformation/{iId}'],
  [{ sType: 'channel_post' }, '#/app/goal/insight/{iId}'],
  [{ sType: 'goal_category', page: 'pricing' }, plans],
  [{ sType: 'goal_category', page: 'adopt-template' }, plans],
  [{ sType: 'goal_category', page: 'personal_goal' }, '#/app/goal/my-goals'],
  [{ sType: 'goal_category', page: 'roadmap' }, '#/app/roadmaps'],
  [{ sType: 'goal_category', page: 'checkpoint' }, '#/app/checkpoints'],
  [{ sType: 'goal_category', page: 'feedback' }, '#/app/feedback'],
]

/** Returns the address of the first route that matches, and skips those whose address needs a field that is missing. */
function findMatchingAddress(routes: Route[], record: Fields): string | undefined {
  for (const [fields, address] of routes) {
    const isMatch = Object.entries(fields).every(([field, value]) => record[field] === value)
    if (!isMatch) continue
    const segments = address.split('/').map(segment => {
      const field = /^{(.+)}$/.exec(segment)?.[1]
      return field ? readSegment(record, field) : segment
    })
    const hasAllFields = !segments.includes('')
    if (hasAllFields) return segments.join('/')
  }
}

/** Returns the value of a field such as "iGoalId" or "user.id". Empty if it's missing. */
function readSegment(record: Fields, field: string): string {
  const [name = '', innerName] = field.split('.')
  const value = innerName ? record[name]?.[innerName] : record[name]
  return encodeURIComponent(String(value ?? ''))
}

export const getNotificationAddress = (record: Fields) =>
  // An `iResourceId` of 0 means that there is none.
  findMatchingAddress(notificationRoutes, { ...record, iResourceId: Number(record.iResourceId) || '' })

export const getPushAddress = (push: Fields) => findMatchingAddress(pushRoutes, push)
