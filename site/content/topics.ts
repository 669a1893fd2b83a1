import { forSampleMember, perMember } from './per-site.ts'

/** The topics of articles. Members can follow a topic as they follow people. */
export const topics = [
  { id: 101, title: 'Health &amp; Fitness' },
  { id: 102, title: 'Career' },
  { id: 103, title: 'Mindfulness' },
  { id: 104, title: 'Money' },
  { id: 105, title: 'Family' },
  { id: 3, title: 'Focus' },
  { id: 106, title: 'Friendship' },
  { id: 107, title: 'Learning something new after forty' },
  { id: 108, title: 'Outdoors' },
  { id: 109, title: 'Writing' },
].map((topic, i) => ({ ...topic, photo: `/picture/channel-${i}.svg`, followers: i * 7 }))

export const findArticleTopic = (id: unknown) => topics.find(topic => topic.id === Number(id))

/** The ids of the topics that a member follows. */
export const followedOf = perMember(site => new Set(forSampleMember(site, [101, 103, 106])))
