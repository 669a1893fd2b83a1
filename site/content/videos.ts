import { readFileSync } from 'node:fs'
import type { Site } from '../site.ts'
import { daysAgo } from './days.ts'
import { toPerson } from './members.ts'
import { perSite } from './per-site.ts'
import { serializeReactions } from './reactions.ts'

export interface SiteVideo {
  iVideoId: number
  /** The owner's id. */
  by: number
  /** The group or other item that the video belongs to, such as "group/42". Empty if it has none. */
  parent: string
  sTitle: string
  sDescription: string
  sTags: string
  iCategoryId: number
  auth: { view: string; comment: string }
  iTimeStamp: number
  iTotalView: number
  fRating: number
  ratedBy: Set<number>
  sFullPhotoUrl: string
  /** The address of the video's file. Videos of other sites have the HTML of a player instead, in `sEmbed`. */
  sVideoUrl?: string
  sEmbed?: string
  bInProcess?: boolean
  bCanView?: boolean
}

export const videoCategories = [
  { id: 1, title: 'Running' },
  { id: 2, title: 'Food &amp; drink' },
  { id: 3, title: 'Mind' },
]

type Sketch = [title: string, by: number, scene: string, description?: string, more?: Partial<SiteVideo>]

export const playerTag = (address: string) =>
  `<iframe width="640" height="360" src="${address}" frameborder="0" allowfullscreen></iframe>`

const sketches: Sketch[] = [
  [
    'Ten minutes of stretching after a run',
    2,
    'field',
    'Calves, hips, back. Nothing that needs a mat.<br />The plan is at <a href="https://example.com/plan">example.com</a>.',
  ],
  ['Sunrise over the bay', 1, 'sea', 'Filmed on the first swim of the year &amp; the coldest.'],
  [
    'How to begin when you do not feel like it, in five small steps that anybody can take before breakfast',
    6,
    'wood',
    '',
    { sVideoUrl: '', sEmbed: playerTag('//www.youtube.com/embed/a1B2c3D4e_-') },
  ],
  ['Still being worked on', 1, 'town', '', { sVideoUrl: '', bInProcess: true }],
  ['Only for friends', 4, 'town', '', { bCanView: false }],
]

const titles = ['Hill repeats', 'Bread without kneading', 'Breathing &amp; counting', 'The long way home', 'Cold water']

export function makeVideo(site: Site, video: Partial<SiteVideo>): SiteVideo {
  const iVideoId = site.newId()
  return {
    iVideoId,
    by: 1,
    parent: '',
    sTitle: '',
    sDescription: '',
    sTags: '',
    iCategoryId: 0,
    auth: { view: 'everyone', comment: 'everyone' },
    iTimeStamp: daysAgo(0),
    iTotalView: 0,
    fRating: 0,
    ratedBy: new Set(),
    sFullPhotoUrl: `/picture/video-${iVideoId}.svg`,
    ...video,
  }
}

/** All videos of a site, newest first. */
export const videosOf = perSite(site => {
  site.uploads.push({ type: 'video/mp4', content: readFileSync(`${import.meta.dirname}/clip.mp4`) })
  const sVideoUrl = `/upload/${site.uploads.length - 1}`
  const earlier = Array.from({ length: 27 }, (_, i): Sketch => [
    titles[i % titles.length]!,
    1 + ((i * 3) % 14),
    'hills',
  ])
  return [...sketches, ...earlier].map(([sTitle, by, scene, sDescription = '', more], i) =>
    makeVideo(site, {
      iVideoId: 701 + i,
      by,
      sTitle,
      sDescription,
      iCategoryId: 1 + (i % 3),
      iTimeStamp: daysAgo(i * 3 + 0.1),
      iTotalView: (i * 37) % 100,
      fRating: (i * 7) % 6,
      sFullPhotoUrl: `/picture/${scene}-${701 + i}.svg`,
      sVideoUrl,
      ...more,
    }),
  )
})

export function serializeVideo(site: Site, { by, parent: _, ratedBy, ...video }: SiteVideo) {
  return {
    ...video,
    sCategory: videoCategories.find(({ id }) => id === video.iCategoryId)?.title ?? '',
    user: toPerson(site.member(by)!),
    bIsRating: ratedBy.has(site.me.iUserId),
    bCanRate: by !== site.me.iUserId,
    ...serializeReactions(site, video.iVideoId, 'video'),
  }
}
