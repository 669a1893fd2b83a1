import { expect, it } from 'vitest'
import { getNotificationAddress, getPushAddress } from './notification-routes'

const milestone = { sItemType: 'goal_milestone', iItemId: 5, iGoalId: 7 }
const custom = { sType: 'goal_push_custom', sItemType: 'goal', iItemId: 5 }
const post = { sItemType: 'channel_post', iItemId: 5 }

it.each([
  [{ sType: 'goal_discussion_commented', sItemType: 'goal', discussion_id: 3 }, '#/app/discussion/user/3/goal'],
  [{ sType: 'goal_discussion_commented', discussion_id: 3, ...milestone }, '#/app/goal/milestone/note/7/5/0'],
  [{ sType: 'goal_discussion_to_mentor', ...milestone }, '#/app/goal/milestone/note/7/5/0'],
  [{ sType: 'goal_discussion_noted', ...milestone }, '#/app/goal/milestone/note/7/5/1'],
  [
    { sType: 'goal_partner_registered', sItemType: 'goal_invite_track', iItemId: 1, iGoalId: 7 },
    '#/app/goal/invite-partner/7',
  ],
  [{ sType: 'goal_self_examination', number_id: 0 }, '#/app/goal/journal/add/question/0'],
  [{ sType: 'friend_accepted', sItemType: 'user', iItemId: 1, user: { id: 4 } }, '#/app/user/4'],
  [{ sType: 'goal_push_taskalert', iItemId: 5 }, '#/app/goal/5'],
  [{ sType: 'goal_push_personal', iItemId: 5 }, '#/app/goal/5'],
  [{ sType: 'goal_push_template' }, '#/app/goal/adopt-plan'],
  [{ sType: 'goal_push_insight' }, '#/app/goal/insights'],
  [{ ...custom, page: 'pricing' }, '#/app/goal/adopt-plan'],
  [{ ...custom, page: 'adopt-template' }, '#/app/goal/adopt-plan'],
  [{ ...custom, page: 'personal_goal' }, '#/app/goal/my-goals'],
  [{ ...custom, page: 'article' }, '#/app/goal/insight/5'],
  [{ ...custom, page: 'roadmap' }, '#/app/roadmaps'],
  [{ ...custom, page: 'checkpoint' }, '#/app/checkpoints'],
  [{ ...custom, page: 'other' }, '#/app/goal/5'],
  [{ sType: 'goal_todo_reminder' }, '#/app/goals'],
  [{ sType: 'goal_team', iItemId: 5, sResourceType: 'blog', iResourceId: 2 }, '#/app/team_goal/5'],
  [{ sItemType: 'comment', iItemId: 5, sResourceType: 'blog', iResourceId: 2 }, '#/app/blog/2'],
  [{ sItemType: 'comment', iItemId: 5, sResourceType: 'blog', iResourceId: '0' }, '#/app/comment/5'],
  [{ sItemType: 'vtforum_post', iItemId: 5, oParent: { type: 'vtforum_thread', id: 8 } }, '#/app/vtforum_thread/8'],
  [{ sItemType: 'vtresume_recommendation', iItemId: 5, oSubject: { id: 8 } }, '#/app/vtresume_resume/8'],
  [{ sType: 'goal_transformation', ...post }, '#/app/transformation/5'],
  [{ sType: 'liked', ...post }, '#/app/goal/clipboard/5'],
  [{}, undefined],
])('the notification %j leads to %s', (record, address) => expect(getNotificationAddress(record)).toBe(address))

it.each([
  [{ sType: 'chat', iId: 4, chat_module: 'vtchat' }, '#/app/vtchat/4'],
  [{ sType: 'chat', iId: 4, chat_module: '' }, undefined],
  [{ sType: 'goal_team', iDiscussionId: '3' }, '#/app/discussion/user/3/goal_team'],
  [{ sType: 'goal_discussion', iDiscussionId: 3 }, '#/app/discussion/user/3/user'],
  [{ sType: 'channel_post', type: 'goal_transformation', iId: 5 }, '#/app/transformation/5'],
  [{ sType: 'channel_post', iId: 5 }, '#/app/goal/insight/5'],
  [{ sType: 'goal_category', page: 'pricing' }, '#/app/goal/adopt-plan'],
  [{ sType: 'goal_category', page: 'adopt-template' }, '#/app/goal/adopt-plan'],
  [{ sType: 'goal_category', page: 'personal_goal' }, '#/app/goal/my-goals'],
  [{ sType: 'goal_category', page: 'roadmap' }, '#/app/roadmaps'],
  [{ sType: 'goal_category', page: 'checkpoint' }, '#/app/checkpoints'],
  [{ sType: 'goal_category', page: 'feedback' }, '#/app/feedback'],
  [{ sType: 'goal_category', page: 'other' }, undefined],
  [{ sType: 'other', iId: 5 }, undefined],
])('the push %j leads to %s', (push, address) => expect(getPushAddress(push)).toBe(address))
