import { definePackage, type Screen } from '@/global/screens'
import { businessBoard } from '@/module/discussion/boards'
import { getBoardScreens } from '@/module/discussion/screens'

const ID = 71
const page = { component: () => import('./business-page.vue'), page: 'business' } satisfies Partial<Screen>

/** The tabs of a business page, by the last part of their addresses. */
const getTab = (name: string, path: string, tab = path): Screen => ({
  name,
  path: `/vtbusinesspages/business/:id/${path}`,
  sample: `/vtbusinesspages/business/${ID}/${path}`,
  props: { tab },
  ...page,
})
const overview = { props: { tab: 'overview' }, ...page }

export default definePackage({
  name: 'business',
  screens: [
    {
      name: 'vtbusinesspagesBusinessId',
      path: '/vtbusinesspages/business/:id',
      sample: `/vtbusinesspages/business/${ID}`,
      ...overview,
    },
    {
      name: 'vtbusinesspagesBusinessDetail',
      path: '/vtbusinesspages_business/:id',
      sample: `/vtbusinesspages_business/${ID}`,
      ...overview,
    },
    getTab('vtbusinesspagesBusinessIdActivity', 'activity'),
    getTab('vtbusinesspagesBusinessIdMembers', 'members'),
    getTab('vtbusinesspagesBusinessIdFollowers', 'followers'),
    getTab('vtbusinesspagesDetailPhoto', 'photos'),
    getTab('vtbusinesspagesDetailDiscussion', 'discussions', 'topics'),
    getTab('vtbusinesspagesBusinessIdEvents', 'events'),
    ...getBoardScreens(businessBoard, { iParentId: ID, iTopicId: ID * 1000 + 4, iPostId: (ID * 1000 + 4) * 1000 + 5 }),
  ],
})
