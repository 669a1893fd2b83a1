import type { Site } from '../site.ts'
import { serializeComment, threadsOf } from './comments.ts'
import { daysAgo } from './days.ts'
import { reactionsOf } from './likes.ts'
import { toPerson } from './members.ts'
import { perSite } from './per-site.ts'

interface Reference {
  id: number
  type: string
  title?: string
}

export interface SitePost {
  iActionId: number
  /** The poster's id. */
  by: number
  sActionType: string
  sContent: string
  iTimeStamp: number
  savedBy: Set<number>
  bEnabledComment: boolean
  /** The ids of the members who get notifications about new comments. */
  followedBy: Set<number>
  bEnabledLock: boolean
  /** Another member or item that the post names, such as the one on whose wall it was written, or a new friend. */
  oObject?: Reference
  /** The item that the post is about, such as a new event. */
  oItem?: Reference
  /** Further fields, which depend on the kind of post. */
  [field: string]: unknown
}

type Sketch = [days: number, by: number, sActionType: string, sContent: string, more?: Record<string, unknown>]

const hashtagLink = (name: string) => `<a href="javascript:void(0)" ng-click="filterHashTag('${name}')">#${name}</a>`
const person = (id: number, title: string) => ({ id, type: 'user', title, img: `/picture/member-${id}.svg` })
const mentionLink = (id: number, name: string) => `<a href="#" ng-url="#/app/user/${id}">${name}</a>`
const imageTag = (name: string) => `<img src='/picture/${name}.svg' />`

const articleCard = (iId: number, sTitle: string, sDescription: string) => ({
  sModelType: 'channel_post',
  iId,
  sFullPhotoUrl: `/picture/article-${iId}.svg`,
  sTitle,
  sDescription,
})
const run = { id: 501, type: 'event', title: 'Saturday long run' }
const owls = { id: 42, type: 'group', title: 'Night owls &amp; late risers' }
const owlsCard = {
  sModelType: 'group',
  iGroupId: owls.id,
  sTitle: owls.title,
  sDescription: 'For everybody whose best hour comes after ten.',
}
const bike = { id: 801, type: 'vtlistings_listing', title: 'Touring bike, steel &amp; forgiving' }
const record = {
  sModelType: 'vtmusic_album',
  iId: 1,
  iAlbumId: 1,
  sTitle: 'Songs for the first kilometre',
  sDescription: 'Nothing faster than a heartbeat.',
  sCoverUrl: '/picture/town-cover-1.svg',
  iTotalSong: 4,
  aGenres: [{ sTitle: 'Jazz' }, { sTitle: 'R&amp;B' }],
}
const songs = [
  'Two cups',
  'Slow morning &amp; strong coffee',
  'Rain on a tin roof',
  'Half past ten',
  'Out of tune',
].map((sTitle, i) => ({ iSongId: [9, 2, 5, 7, 12][i], sTitle, sPhotoUrl: `/picture/wood-song-${i}.svg` }))
const focus = { channel_id: 3, channel_title: 'Focus' }

const evenings = articleCard(
  31,
  'What a quiet evening does for the next day',
  'Most of us plan the morning and leave the evening to chance. Three small habits turn that around: <b>a fixed hour</b>, a page on paper, and a light that goes out before the telephone does. This is how they work together.',
)
const saying = { ...articleCard(702, 'Small steps count', ''), sFullPhotoUrl: '/picture/quote-29.svg' }

const longStory = [
  'It took me eleven months and I want to write down how it went, for everyone who is where I was in January.',
  'The first weeks were easy because everything was new. In March it rained for nineteen days, and on the twentieth I stayed in bed and told myself that it did not matter. It did not, either: what mattered was the day after, when I put on my shoes again without thinking about the day before.',
  'So my one piece of advice is this. Do not plan to be perfect. Plan for the day after the bad day, because that one decides.',
  `${hashtagLink('halfmarathon')} ${hashtagLink('oneyear')} ${hashtagLink('runninginthenorthernvalleyswhateverthehotorrainyweather')}`,
].join('<br /><br />')

const sketches: Sketch[] = [
  [0.01, 2, 'goal_milestone_complete_share', 'First 10 km without a break'],
  [
    0.09,
    2,
    'status',
    `Ten kilometres without a break! Thank you for the company, ${mentionLink(1, 'Joana')}. ${hashtagLink('running')}<br />${imageTag('hills')}`,
  ],
  [
    0.2,
    3,
    'status',
    'This plan got me through the first month. Simple, and it forgives a missed day.',
    {
      aAttachments: [
        {
          sModelType: 'core_link',
          iId: 1,
          sHref: 'https://example.com/plan',
          sFullPhotoUrl: '/picture/plan.svg',
          sTitle: 'Twelve weeks to your first half marathon',
          sOriginalHostName: 'example.com',
          sDescription: 'Three runs a week, one of them slow. With a table to print &amp; pin on the door.',
        },
      ],
    },
  ],
  [0.4, 4, 'post', 'Happy birthday! May the new year have more Saturdays.', { oObject: person(1, 'Joana Reis') }],
  [0.9, 8, 'goal_create_share', 'Learn Portuguese & speak it with my neighbours'],
  [
    1.2,
    6,
    'channel_post_new_v2',
    '',
    { oItem: { id: 31, type: 'channel_post' }, sParams: focus, aAttachments: [evenings] },
  ],
  [1.4, 11, 'status', longStory, { bCanComment: false }],
  [
    2.1,
    1,
    'status',
    'Sunrise swim. Cold, short, worth it.',
    {
      aMap: { title: 'Praia da Luz' },
      aTagFriends: [person(2, 'Ana Prado'), person(5, 'Tomás Oliveira'), { ...person(4, 'Priya Raman'), img: '' }],
    },
  ],
  [2.3, 9, 'friends', 'This text is not for the feed.', { oObject: person(5, 'Tomás Oliveira') }],
  [
    3,
    7,
    'share',
    'Read this one to the end.',
    { oItem: person(11, 'Wilhelmina'), sParams: { type: 'post' }, shares: 294 },
  ],
  [4, 12, 'signup', ''],
  [
    5,
    6,
    'channel_clipboard_new_v2',
    '',
    { oItem: { id: 702, type: 'channel_post' }, sParams: focus, aAttachments: [saying, evenings] },
  ],
  [
    6,
    5,
    'status',
    `Who joins me on the water on Sunday? ${hashtagLink('sailing')}`,
    { aTagFriends: [person(7, 'Kofi Mensah')] },
  ],
  [8, 13, 'profile_photo_update', 'Nobody reads this.'],
  [9, 10, 'status', 'One page a day. That is the whole secret.'],
  [11, 5, 'friends_follow', '', { oObject: person(6, 'Ingrid Solberg') }],
  [13, 3, 'network_join', '', { oItem: { id: 2, type: 'network', title: 'Early &amp; awake' } }],
  [16, 1, 'status', `Bought the shoes. No way back now. ${hashtagLink('running')}`],
  [19, 2, 'post', 'You left your scarf at mine.', { oObject: person(3, 'Marco Bellini') }],
  [20, 4, 'event_photo_upload', 'From the top of the hill.', { oItem: run, sParams: { count: 3 } }],
  [
    21,
    2,
    'event_create',
    '',
    {
      oItem: run,
      sUserTimezone: '1',
      aAttachments: [
        {
          sModelType: 'event',
          iEventId: run.id,
          sTitle: run.title,
          sLocation: 'Parque da Cidade, north gate',
          iStartTime: Math.floor(daysAgo(-2) / 86_400) * 86_400 + 7 * 3600,
          sFullPhotoUrl: '/picture/event-0.svg',
        },
      ],
    },
  ],
  [21.2, 4, 'group_join', '', { oItem: owls, aAttachments: [owlsCard] }],
  [
    21.3,
    6,
    'forum_topic_create',
    '',
    {
      oItem: { id: 51002, type: 'forum_topic' },
      oParent: { id: 51, type: 'forum', title: 'General' },
      aAttachments: [
        {
          sModelType: 'forum_topic',
          iTopicId: 51002,
          sTitle: 'Which shoes for wet paths?',
          sDescription: 'I have two pairs, and both are <em>always</em> wet.',
        },
      ],
    },
  ],
  [
    21.35,
    2,
    'poll_new',
    '',
    { aAttachments: [{ sModelType: 'poll', iPollId: 801, sTitle: 'When do you plan your week?', sDescription: '' }] },
  ],
  [
    21.4,
    8,
    'group_topic_reply',
    '',
    {
      oItem: { id: 42002005, type: 'group_post' },
      oObject: owls,
      aAttachments: [{ sModelType: 'group_post', iId: 42002005, iTopicId: 42002, sDescription: 'Count me in &lt;3' }],
    },
  ],
  [
    21.6,
    2,
    'blog_new',
    '',
    {
      aAttachments: [
        {
          sModelType: 'blog',
          iEntryId: 901,
          sTitle: 'What a year without a car taught me',
          sDescription: '<p>In January I gave my keys to my sister and said that I wanted them back in December.</p>',
        },
      ],
    },
  ],
  [
    21.7,
    9,
    'comment_vtblog',
    '',
    {
      oItem: { id: 902, type: 'vtblog', title: 'Soup &amp; patience' },
      oOwner: person(1, 'Joana Reis'),
      sParams: { body: 'I burnt the onions. It is still good.' },
    },
  ],
  [
    21.8,
    3,
    'comment_pressdeck_content',
    '',
    {
      oItem: { id: 6101, type: 'pressdeck_content' },
      sParams: { body: 'Ten minutes! I can do that.' },
      aAttachments: [
        {
          sModelType: 'pressdeck_content',
          iArticleId: 6101,
          sTitle: 'Ten minutes count, says a study of forty thousand people',
          sDescription: '<p>Whoever walks for <b>ten minutes</b> a day sleeps better.</p>',
          sPhotoUrl: '/picture/news-6101.svg',
        },
      ],
    },
  ],
  [
    21.86,
    2,
    'vtlistings_listing_create',
    '',
    {
      oItem: bike,
      aAttachments: [
        {
          sModelType: bike.type,
          iListingId: bike.id,
          sTitle: bike.title,
          sDescription: 'A steel frame from 1987, repainted in <b>dark green</b>.',
          sFullPhotoUrl: '/picture/town-listing-0-0.svg',
        },
      ],
    },
  ],
  [
    21.88,
    4,
    'vtlistings_topic_reply',
    '',
    {
      oItem: { id: 801002005, type: 'vtlistings_post' },
      oObject: bike,
      aAttachments: [
        { sModelType: 'vtlistings_post', iId: 801002005, iTopicId: 801002, sDescription: 'Is the saddle original?' },
      ],
    },
  ],
  [21.92, 2, 'vtmusic_album_create', '', { aAttachments: [record] }],
  [
    21.94,
    1,
    'vtmusic_song_addalonesongs',
    '',
    { sParams: { count: 5 }, aAttachments: [{ sModelType: 'vtmusic_alonesong', aSongs: songs }] },
  ],
  [
    21.96,
    10,
    'songloft_album_new',
    '',
    {
      oItem: { id: 4, type: 'songloft_album', title: 'Rainy days &amp; Mondays' },
      aAttachments: [
        {
          sModelType: 'songloft_album',
          iAlbumId: 4,
          sTitle: 'Rainy days &amp; Mondays',
          sPhotoUrl: '/picture/sea-playlist-4.svg',
        },
      ],
    },
  ],
  [
    21.97,
    2,
    'classified_new',
    '',
    {
      aAttachments: [
        {
          sModelType: 'classified',
          iListingId: 1201,
          sFullPhotoUrl: '/picture/thing-🚲-1201-0.svg',
          sTitle: 'Bicycle, ridden to work &amp; back for six years',
          sDescription: 'New chain, old saddle.',
        },
      ],
    },
  ],
  [
    21.98,
    7,
    'comment_classified',
    '',
    {
      oItem: { id: 1202, type: 'classified', title: 'Reading lamp' },
      oOwner: person(1, 'Joana Reis'),
      sParams: { body: 'Is it still there?' },
    },
  ],
  [
    21.99,
    4,
    'vtjobposting_job_create',
    '',
    {
      aAttachments: [
        {
          sModelType: 'vtjobposting_job',
          iJobId: 1201,
          sTitle: 'Night nurse',
          sDescription: '<p>You look after twenty-two people who would <b>rather be at home</b>.</p>',
        },
      ],
    },
  ],
  [
    21.995,
    2,
    'vtresume_resume_create',
    '',
    {
      oItem: { id: 1402, type: 'vtresume_resume', title: 'Ana Prado' },
      aAttachments: [
        {
          sModelType: 'vtresume_resume',
          iResumeId: 1402,
          sFullPhotoUrl: '/picture/member-2.svg',
          sName: 'Ana Prado',
          sTitle: 'Head cook',
          sCompany: 'The Slow Spoon',
          sLocation: 'Porto, Portugal',
          sIndustry: 'Food &amp; Drink',
          sCurrentExperiences: 'The Slow Spoon',
          sPreviousExperiences: 'MS Nordlys, Cantina da Avó',
          sEducation: '',
        },
      ],
    },
  ],
]

const thoughts = [
  'Small steps, again. Today it was five minutes, and five is more than none.',
  `Back from the forest, with wet feet and a clear head. ${imageTag('forest')}`,
  'What helps you to begin when you do not feel like it?',
  'Week done. Three of three runs, two of three early nights.',
  `Read the first of the twelve books. ${hashtagLink('twelvebooks')}`,
  'Thank you all for the kind words of last week.',
]
const earlier: Sketch[] = Array.from({ length: 32 }, (_, i) => [
  22 + i * 4.5,
  1 + ((i * 5) % 14),
  'status',
  thoughts[i % thoughts.length]!,
])

export const makePost = (iActionId: number, by: number, more: Partial<SitePost>): SitePost => ({
  iActionId,
  by,
  sActionType: 'status',
  sContent: '',
  iTimeStamp: daysAgo(0),
  savedBy: new Set(),
  bEnabledComment: true,
  followedBy: new Set(),
  bEnabledLock: false,
  ...more,
})

/** The activity feed of a site, newest first. */
export const postsOf = perSite((): SitePost[] =>
  [...sketches, ...earlier].map(([days, by, sActionType, sContent, more], i) =>
    makePost(300 - i, by, { sActionType, sContent, iTimeStamp: daysAgo(days), ...more }),
  ),
)

export function serializePost(
  site: Site,
  { by, shares, savedBy, followedBy, ...post }: SitePost,
): Record<string, unknown> {
  const reference = { iItemId: post.iActionId, sItemType: 'activity_action' }
  const comments = threadsOf(site).find(reference)
  const likes = reactionsOf(site)(reference, 'like')
  const me = site.me.iUserId
  const isMine = by === me
  const origin = postsOf(site).find(({ iActionId }) => iActionId === shares)
  const shown = {
    bCanLike: true,
    bCanComment: true,
    ...post,
    ...(origin && {
      aAttachments: [{ sModelType: 'activity_action', iId: origin.iActionId, originFeed: serializePost(site, origin) }],
    }),
    user: toPerson(site.member(by)!),
    iTotalLike: likes.size,
    bIsLiked: likes.has(me),
    iTotalComment: comments.length,
    aComments: comments.slice(-5).map(comment => serializeComment(site, comment)),
    bCanSave: true,
    bIsSaved: savedBy.has(me),
    bEnabledNotification: followedBy.has(me),
    bCanEdit: isMine,
    bCanDelete: isMine,
    bCanEnableComment: isMine,
    bCanEnableNotification: true,
    bCanEnableLock: isMine,
    bCanHide: !isMine,
    bCanHideAll: !isMine,
    isAdvFeed: true,
  }
  return { ...shown, etag: JSON.stringify([post, savedBy.has(me), followedBy.has(me), likes.size, comments.length]) }
}
