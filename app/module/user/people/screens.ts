import type { Screen } from '@/global/screens'
import type { PeopleKind } from './people-list'

const people = (name: string, path: string, kind: PeopleKind, page?: string): Screen => ({
  name,
  path,
  sample: path.replace(':iUserId', '1'),
  component: () => import('./people-page.vue'),
  props: { kind },
  page,
})

export default [
  people('userFollowing', '/user/:iUserId/following', 'following', 'following'),
  people('userFollowingAuthor', '/user/:iUserId/following_author', 'followingAuthor', 'following'),
  people('userFollowingChannel', '/user/:iUserId/following_channel', 'followingChannel', 'following'),
  people('userFollower', '/user/:iUserId/followers', 'followers'),
  people('userDiscover', '/user_discover/people', 'people'),
  people('userDiscoverChannel', '/user_discover/channel', 'channels'),
  people('userDiscoverAuthor', '/user_discover/author', 'authors'),
  people('userDiscoverMentors', '/user_discover/mentors', 'mentors'),
  { name: 'userDiscoverAll', path: '/user_discover/all', component: () => import('./discover-page.vue') },
  people('userDiscoverPeopleMightNow', '/user_discover/people-might-now', 'mightKnow'),
] satisfies Screen[] as Screen[]
