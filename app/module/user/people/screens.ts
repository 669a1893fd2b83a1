import { defineScreens, type Screen } from '@/global/screens'
import type { PeopleKind } from './people-list'

const getPeopleScreen = (path: string, kind: PeopleKind, page?: string): Screen => ({
  path,
  sample: path.replace(':iUserId', '1'),
  component: () => import('./people-page.vue'),
  props: { kind },
  page,
})

export default defineScreens([
  getPeopleScreen('/user/:iUserId/following', 'following', 'following'),
  getPeopleScreen('/user/:iUserId/following_author', 'followingAuthor', 'following'),
  getPeopleScreen('/user/:iUserId/following_channel', 'followingChannel', 'following'),
  getPeopleScreen('/user/:iUserId/followers', 'followers'),
  getPeopleScreen('/user_discover/people', 'people'),
  getPeopleScreen('/user_discover/channel', 'channels'),
  getPeopleScreen('/user_discover/author', 'authors'),
  getPeopleScreen('/user_discover/mentors', 'mentors'),
  { path: '/user_discover/all', component: () => import('./discover-page.vue') },
  getPeopleScreen('/user_discover/people-might-now', 'mightKnow'),
])
