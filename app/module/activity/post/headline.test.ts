import { createApp } from 'vue'
import { beforeAll, expect, it, vi } from 'vitest'
import { packages } from '@/global/screens'
import { phrases } from '@/global/language/language'
import core from '@/module/core/main'
import later from '@/module/packages'
import { getHeadlineParts } from './headline'
import { Post } from './post'
import PostContent from './post-content.vue'
import { getTables, type Headline } from '../feed-tables'

/** Headlines that use `several` and `item`. */
const photos: Headline[] = [
  {
    types: ['photo_new', 'old_photo_new'],
    says: ['%s added 1 photo to album %s', 'poster', 'item'],
    several: ['%1$s added %2$s photos to album %3$s', 'poster', 'count', 'item'],
  },
  {
    types: ['comment_photo'],
    says: ["%1$s commented on %2$s's %3$s", 'poster', 'owner', 'item'],
    item: { title: 'photo', url: post => `#/app/photos/${post.getThing('item').id}` },
  },
]

beforeAll(async () => {
  packages.push(core, ...later, { name: 'photo', feed: async () => ({ default: { headlines: photos } }) })
  await vi.waitUntil(getTables, 10_000)
})

const hostile = '<img src=x onerror=alert(1)>%s &amp; Ann'
const ann = { id: 5, type: 'user', title: 'Ann' }
const wall = { oObject: { id: 9, type: 'user', title: 'Léa' } }
const channel = { oItem: { id: 12, type: 'channel_post' }, sParams: { channel_id: 3, channel_title: 'Focus' } }
const album = { oItem: { id: 4, type: 'album', title: 'Sea' } }
const group = { oItem: { id: 3, type: 'group_post' }, oObject: { id: 42, type: 'advgroup', title: 'Owls' } }
const inTopic = { ...group, aAttachments: [{ iId: 51, iTopicId: '7' }] }
const shared = { oItem: { id: 7, type: 'user', title: 'Kofi' }, aAttachments: [{ sModelType: 'event', iId: 8 }] }

/** Returns the headline with its links written as [text](address). */
function read(sActionType: string, fields: object, path = '/app/newsfeed') {
  const post = Post.from({ sActionType, user: ann, ...fields })
  return getHeadlineParts(post, path)
    .map(({ text, url }) => (url ? `[${text}](${url.replace('#/app/', '')})` : text))
    .join('')
}

it.each([
  ['status', {}, '[Ann](user/5)'],
  ['of no package', {}, '[Ann](user/5)'],
  ['status', { user: { id: 5, type: 'advgroup', title: 'Owls' } }, '[Owls](advgroup/5)'],
  ['signup', { user: { ...ann, title: hostile } }, '[%s & Ann](user/5) has just signed up. Say hello!'],
  ['profile_photo_update', {}, '[Ann](user/5) has added a new profile photo.'],
  ['friends', wall, '[Ann](user/5) is now friends with [Léa](user/9)'],
  ['friends_follow', wall, '[Ann](user/5) is now following [Léa](user/9)'],
  ['network_join', { oItem: { id: 2, type: 'network', title: 'Porto' } }, '[Ann](user/5) joined the network Porto'],
  ['share', shared, "[Ann](user/5) shared [Kofi](user/7)'s [item](event/8)"],
  ['share', { oItem: shared.oItem, sParams: { type: '<b>photo</b>' } }, "[Ann](user/5) shared [Kofi](user/7)'s photo"],
  [
    'channel_post_new_v2',
    channel,
    '[Ann](user/5) published a new [article](goal/insight/12) in [Focus](goal/get-channel-list/3)',
  ],
  [
    'channel_clipboard_new_v2',
    channel,
    '[Ann](user/5) posted a new [article](goal/insight/12) in [Focus](goal/get-channel-list/3)',
  ],
  ['channel_post_new_v2', { oItem: channel.oItem, sParams: null }, '[Ann](user/5)'],
  ['group_topic_create', inTopic, '[Ann](user/5) posted a [topic](group_topic/51) in the group [Owls](advgroup/42)'],
  [
    'advgroup_topic_reply',
    inTopic,
    '[Ann](user/5) replied to a [topic](group_topic/7) in the group [Owls](advgroup/42)',
  ],
  [
    'group_topic_reply',
    { ...inTopic, sParams: { child_id: 9 } },
    '[Ann](user/5) replied to a [topic](group_topic/9) in the group [Owls](advgroup/42)',
  ],
  [
    'group_topic_create',
    { ...group, sParams: { child_id: 0 } },
    '[Ann](user/5) posted a [topic](group_post/3) in the group [Owls](advgroup/42)',
  ],
  ['goal_create_share', {}, '[Ann](user/5) started a new goal'],
  ['old_photo_new', album, '[Ann](user/5) added 1 photo to album [Sea](album/4)'],
  ['photo_new', { ...album, sParams: { count: '12' } }, '[Ann](user/5) added 12 photos to album [Sea](album/4)'],
  [
    'comment_photo',
    { ...album, oOwner: { id: 9, type: 'user', title: 'Léa' } },
    "[Ann](user/5) commented on [Léa](user/9)'s [photo](photos/4)",
  ],
])('%s %o says %s', (type, fields, sentence) => {
  expect(read(type, fields)).toBe(sentence)
})

it.each([
  ['the feed', '/app/newsfeed', wall, '[Ann](user/5) → [Léa](user/9)'],
  ['another wall that begins alike', '/app/user/95', wall, '[Ann](user/5) → [Léa](user/9)'],
  ['the very wall', '/app/user/9', wall, '[Ann](user/5)'],
  ['the feed, on one’s own wall', '/app/newsfeed', { oObject: { ...ann, id: '5' } }, '[Ann](user/5)'],
  ['the feed, on no wall', '/app/newsfeed', {}, '[Ann](user/5)'],
])('names the wall of a post only if the member is not on it: %s', (_place, path, fields, sentence) => {
  expect(read('post', fields, path)).toBe(sentence)
})

it('uses a translation, even if it has the names in another order', () => {
  const last = phrases.value
  phrases.value = { '%s is now friends with %s': '%2$s e %1$s', "%1$s shared %2$s's %3$s": '%3$s: %1$s', photo: 'Foto' }
  expect(read('friends', wall)).toBe('[Léa](user/9) e [Ann](user/5)')
  expect(read('share', { sParams: { type: '<b>photo</b>' } })).toBe('Foto: [Ann](user/5)')
  phrases.value = last
})

it('shows the title of a goal without thousands of accents, with which a browser would need seconds', () => {
  const place = document.createElement('div')
  const sContent = 'Read &amp; write' + '\u0301'.repeat(64_000)
  const app = createApp(PostContent, { post: Post.from({ sActionType: 'goal_create_share', sContent }) })
  app.mount(place)
  expect(place.textContent).toBe('Read & write' + '\u0301'.repeat(8))
  app.unmount()
})
