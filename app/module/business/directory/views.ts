import type { Field } from '@/global/base/form/form-settings'
import type { PageTab } from '@/global/ui/page/foot-tabs.vue'

/** The directory's lists, as requests name them. Their addresses end differently. */
export type View = 'all' | 'my' | 'my_claiming' | 'my_favourite' | 'my_following'

export const tabs: PageTab[] = [
  { label: 'All Businesses', address: '#/app/vtbusinesspages' },
  { label: 'My Businesses', address: '#/app/vtbusinesspages/my' },
  { label: 'My Claiming Businesses', address: '#/app/vtbusinesspages/claim' },
  { label: 'My Favourite Businesses', address: '#/app/vtbusinesspages/favourite' },
  { label: 'My Following Businesses', address: '#/app/vtbusinesspages/follow' },
  { label: 'FAQs', address: '#/app/vtbusinesspages/faqs' },
]

/** The initial filters of each list, besides text and order. */
export const startFilters: Record<View, object> = {
  all: { iCategoryId: 0, sStatusClaimed: 'all' },
  my: { iCategoryId: 0, sStatus: 'all' },
  my_claiming: { sStatus: 'all' },
  my_favourite: {},
  my_following: {},
}

export function getFilterFields(view: View, categories: any[]): Field[] {
  const filters: Record<View, Field[]> = {
    all: [
      { name: 'iCategoryId', label: 'Category', options: [[0, 'All Categories'], ...categories], half: true },
      {
        name: 'sStatusClaimed',
        label: 'Status',
        options: [
          ['all', 'All'],
          ['0', 'Verified'],
          ['1', 'Unclaimed'],
        ],
        half: true,
      },
      { name: 'aLocation', label: 'Location', kind: 'place', half: true },
      { name: 'sWithin', label: 'Radius (mile)', kind: 'amount', half: true },
    ],
    my: [
      {
        name: 'sStatus',
        label: 'Status',
        options: [
          ['all', 'All'],
          ['draft', 'Draft'],
          ['pending', 'Pending'],
          ['published', 'Published'],
          ['closed', 'Closed'],
          ['denied', 'Denied'],
        ],
      },
    ],
    my_claiming: [
      {
        name: 'sStatus',
        label: 'Status',
        options: [
          ['all', 'All'],
          ['unclaimed', 'Unclaimed'],
          ['claimed', 'Claimed'],
        ],
      },
    ],
    my_favourite: [],
    my_following: [],
  }
  const order: Field = {
    name: 'sOrder',
    label: 'Sort by',
    options: [
      ['business.business_id', 'Most Recent'],
      ['business.like_count', 'Most Liked'],
      ['business.view_count', 'Most Viewed'],
      ['follow_count', 'Most Followed'],
      ['business.name', 'Alphabetical'],
      ['review_count', 'Most Reviewed'],
      ['rating', 'Highest Rated'],
    ],
  }
  return [...filters[view], order]
}
