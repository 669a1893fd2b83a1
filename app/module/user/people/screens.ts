import { defineScreens, type Screen } from '@/global/screens'
import type { PeopleKind } from './people-list'

const people = (path: string, kind: PeopleKind, page?: string): Screen => ({
  path,
  sample: path.replace(':iUserId', '1'),
  component: () => import('./people-page.vue'),
  props: { kind },
  page,
})

export default defineScreens([
  people('/user/:iUserId/following', 'following', 'following'),
  people('/user/:iUserId/following_author', 'followingAuthor', 'following'),
  people('/user/:iUserId/following_channel', 'followingChannel', 'following'),
  people('/user/:iUserId/followers', 'followers'),
  people('/user_discover/people', 'people'),
  people('/user_discover/channel', 'channels'),
  people('/user_discover/author', 'authors'),
  people('/user_discover/mentors', 'mentors'),
  { path: '/user_discover/all', component: () => import('./discover-page.vue') },
  people('/user_discover/people-might-now', 'mightKnow'),
])
