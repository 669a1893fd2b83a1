import { daysAgo } from './days.ts'
import { perSite } from './per-site.ts'

export interface SiteFeed {
  iFeedId: number
  sTitle: string
  imgIcon: string
  category: number
  articles: SiteArticle[]
}

export interface SiteArticle {
  iArticleId: number
  sTitle: string
  sDescription: string
  sContent: string
  sPhotoUrl: string
  iTimeStamp: number
}

export const newsCategories = [
  { id: 1, title: 'Health &amp; sport' },
  { id: 2, title: 'Science' },
  { id: 3, title: 'Cinema' },
]

type Sketch = [title: string, category: number, count: number, icon?: string]

/** Some feeds have no articles yet, and one has no category. */
const feeds: Sketch[] = [
  ['The Morning Runner', 1, 26, 'runner'],
  ['Sleep &amp; Light Review', 2, 3],
  ['Quiet Weeks', 1, 0, 'moon'],
  ['Notes from the Institute for Everyday Habits and the People Who Keep Them, Northern Section', 2, 4, 'institute'],
  ['Kitchen Garden', 0, 2, 'garden'],
  ...Array.from({ length: 14 }, (_, i): Sketch => [`Town paper ${i + 1}`, 1 + (i % 2), i % 3, `paper-${i}`]),
]

type Story = [title: string, summary: string, text: string]

const stories: Story[] = [
  [
    'Ten minutes count, says a study of forty thousand people',
    '<p>Whoever walks for <b>ten minutes</b> a day sleeps better. More helps, but not much more. <a href="https://example.com/study">Read the study</a></p>',
    '<p>For eleven years the researchers asked the same people the same questions. The answer is short: what you do every day counts, and what you plan to do doesn’t.</p><h3>What surprised them</h3><p>Those who missed a day and went on did just as well as those who never missed one.</p>',
  ],
  [
    'Why the last kilometre feels longer',
    '',
    '<p>Your legs know the way home. Your head counts.</p><blockquote>I look at trees, not at my watch.</blockquote><p>That is all the advice that we have.</p>',
  ],
  [
    'Tea, toast &amp; the art of getting up, or what we can learn from people who have been awake since five without telling anybody about it',
    'A visit to a bakery, a harbour and a ward.',
    '<p>At the harbour nobody says that they are a morning person. They say that the fish are.</p>',
  ],
  ['Open tracks this weekend', 'Bring a lamp.', '<p>The gates open at six. There is soup.</p>'],
]

/** The news feeds of other websites, with their articles. */
export const feedsOf = perSite((): SiteFeed[] =>
  feeds.map(([sTitle, category, count, icon], feed) => ({
    iFeedId: 61 + feed,
    sTitle,
    imgIcon: icon ? `/picture/feed-${icon}.svg` : '',
    category,
    articles: Array.from({ length: count }, (_, i) => {
      const [sTitle, sDescription, sContent] = stories[(i + feed) % stories.length]!
      const iArticleId = (61 + feed) * 100 + 1 + i
      return {
        iArticleId,
        sTitle,
        sDescription,
        sContent,
        sPhotoUrl: i % 3 === 1 ? '' : `/picture/news-${iArticleId}.svg`,
        iTimeStamp: daysAgo(i * 1.3 + feed / 10 + 0.05),
      }
    }),
  })),
)
