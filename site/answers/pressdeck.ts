import { parseDay } from '../content/days.ts'
import { feedsOf, newsCategories, type SiteArticle, type SiteFeed } from '../content/news.ts'
import { forSampleMember } from '../content/per-site.ts'
import { serializeReactions } from '../content/reactions.ts'
import { getPage, isFound, requireItem, type SitePart } from '../site.ts'

const DAY = 86_400

/** Converts "MM-DD-YYYY" to seconds. Returns `fallback` if the field is empty. */
const toSeconds = (day: string, fallback: number) =>
  day ? parseDay(day.replaceAll('-', '/')).getTime() / 1000 : fallback

const pressdeck: SitePart = site => {
  const feeds = feedsOf(site)
  const subscriptions = new Set(forSampleMember(site, [61, 64]))
  const withFeed = requireItem(({ iFeedId }) => feeds.find(feed => feed.iFeedId === Number(iFeedId)))

  const serializeFeed = ({ iFeedId, sTitle, imgIcon, category }: SiteFeed) => ({
    iFeedId,
    sTitle,
    imgIcon,
    sCategoryTitle: newsCategories.find(({ id }) => id === category)?.title ?? '',
    bIsSubscribe: subscriptions.has(iFeedId),
  })
  const serializeArticle = ({ sContent: _, ...article }: SiteArticle) => article

  return {
    allows: ['pressdeck.subscribe'],
    requests: {
      'pressdeck/formsearch_content': () => ({
        categoryOptions: [{ id: -1, title: 'All Categories' }, ...newsCategories].map(category => ({
          ...category,
          aFeeds: feeds
            .filter(feed => category.id === -1 || feed.category === category.id)
            .map(({ iFeedId, sTitle }) => ({ id: iFeedId, title: sTitle })),
        })),
      }),
      'pressdeck/browse_feed': ({ data }) => {
        const start = toSeconds(data.sStartDate, 0)
        const end = toSeconds(data.sEndDate, Infinity) + DAY
        const found = feeds
          .filter(({ category }) => Number(data.iCategoryId) === -1 || category === Number(data.iCategoryId))
          .filter(({ iFeedId }) => !Number(data.iFeedId) || iFeedId === Number(data.iFeedId))
        return getPage(found, data.iPage, data.iLimit).map(feed => ({
          ...serializeFeed(feed),
          aTopContents: feed.articles
            .filter(({ iTimeStamp }) => iTimeStamp >= start && iTimeStamp < end)
            .filter(({ sTitle, sDescription }) => isFound(data.sSearch, sTitle, sDescription))
            .slice(0, Number(data.iContentLimit))
            .map(serializeArticle),
        }))
      },
      'pressdeck/fetch_feed': ({ data }) =>
        getPage(
          feeds.filter(({ iFeedId }) => subscriptions.has(iFeedId)),
          data.iPage,
          data.iLimit,
        ).map(serializeFeed),
      'pressdeck/subscribe': withFeed(({ iFeedId }) => {
        subscriptions.add(iFeedId)
        return { message: 'You have subscribed.' }
      }),
      'pressdeck/unsubscribe': withFeed(({ iFeedId }) => void subscriptions.delete(iFeedId)),
      'pressdeck/feed_info': withFeed(serializeFeed),
      'pressdeck/fetch_content': withFeed(({ articles }, { data }) =>
        getPage(articles, data.iPage, data.iLimit).map(serializeArticle),
      ),
      'pressdeck/content_info': requireItem(({ iContentId }) => {
        const feed = feeds.find(({ articles }) => articles.some(({ iArticleId }) => iArticleId === Number(iContentId)))
        const article = feed?.articles.find(({ iArticleId }) => iArticleId === Number(iContentId))
        return article && { feed: feed!, article }
      })(({ feed, article }) => ({
        ...article,
        aFeed: serializeFeed(feed),
        ...serializeReactions(site, article.iArticleId, 'pressdeck_content'),
      })),
    },
  }
}

export default pressdeck
