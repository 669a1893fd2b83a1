interface SiteForum {
  id: number
  title: string
  /** Plain text. */
  description: string
}

/** The site's forums, by their categories. */
export const forumCategories: { id: number; title: string; forums: SiteForum[] }[] = [
  {
    id: 1,
    title: 'Begin here',
    forums: [
      { id: 51, title: 'General', description: 'Whatever has no place elsewhere. <Be kind> & stay on the topic.' },
      { id: 52, title: 'Say hello', description: '' },
    ],
  },
  {
    id: 2,
    title: 'Goals &amp; habits',
    forums: [
      {
        id: 53,
        title: 'The first month, when everything is new, and the second one, when nothing is any more',
        description: 'How to keep going.',
      },
      { id: 54, title: 'Running', description: 'Shoes, paths, weather.' },
      { id: 55, title: 'Books &amp; writing', description: 'One page a day.' },
    ],
  },
  { id: 3, title: 'Archive', forums: [{ id: 99_000, title: 'Old announcements', description: 'Nobody writes here.' }] },
]
