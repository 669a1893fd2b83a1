import { type ArticleText, articleTexts, questions, writeAnswer } from './article-texts.ts'
import { dayFromNow, showDay } from './days.ts'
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
  share_count: number
  view_count: number
}

/** All articles of a site, newest first. */
export const articlesOf = perSite((): SiteArticle[] => {
  const weekly: ArticleText[] = Array.from({ length: 48 }, (_, i) => {
    const question = questions[i % questions.length]!
    return {
      id: 898 - i,
      by: [1, 6, 11, 9][i % 4]!,
      topic: [103, 106, 109][i % 3]!,
      title: `Question ${48 - i}: ${question}`,
      body: writeAnswer(question),
    }
  })
  return [...articleTexts, ...weekly].map(({ isVideo, caption = '', ...article }, i) => ({
    ...article,
    caption,
    photo: `/picture/article-${article.id}.svg`,
    timestamp: showDay(dayFromNow(-3 * i - 1)),
    ...(isVideo && { iVideo: 1 }),
    share_count: i % 4,
    view_count: (i * 37 + 211) % 900,
  }))
})
