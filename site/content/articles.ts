import { type ArticleText, articleTexts, createQuestionMarkup, questions } from './article-texts.ts'
import { dayFromNow, formatDay } from './days.ts'
import { perSite } from './per-site.ts'

export interface SiteArticle {
  id: number
  /** The author's id. */
  by: number
  topic: number
  title: string
  caption: string
  photo: string
  body: string
  timestamp: string
  iVideo?: 1
  /** True if this is only a photo, without a text. Such photos are shown on their author's profile. */
  is_photo: boolean
  share_count: number
  view_count: number
}

const views = ['Low water', '', 'Six in the morning', 'Tea &amp; rain', 'My father’s tools']

/** All articles of a site, newest first, and after them the photos that members publish as articles. */
export const articlesOf = perSite((): SiteArticle[] => {
  const weekly: ArticleText[] = Array.from({ length: 48 }, (_, i) => {
    const question = questions[i % questions.length]!
    return {
      id: 898 - i,
      by: [1, 6, 11, 9][i % 4]!,
      topic: [103, 106, 109][i % 3]!,
      title: `Question ${48 - i}: ${question}`,
      body: createQuestionMarkup(question),
    }
  })
  const photos = [1, 6, 2].flatMap(by =>
    views.map((title, i): ArticleText => ({ id: 600 + by * 10 + i, by, topic: 108, title, body: '' })),
  )
  return [...articleTexts, ...weekly, ...photos].map(({ isVideo, ...article }, i) => ({
    caption: '',
    ...article,
    photo: `/picture/article-${article.id}.svg`,
    timestamp: formatDay(dayFromNow(-3 * i - 1)),
    ...(isVideo && { iVideo: 1 }),
    is_photo: !article.body,
    share_count: i % 4,
    view_count: article.body ? (i * 37 + 211) % 900 : 1 + (article.id % 10),
  }))
})
