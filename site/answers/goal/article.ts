import { articlesOf, type SiteArticle } from '../../content/articles.ts'
import { threadsOf } from '../../content/comments.ts'
import { reactionsOf } from '../../content/likes.ts'
import { savedOf } from '../../content/saved.ts'
import { findArticleTopic, followedOf, topics } from '../../content/topics.ts'
import { getPage, type Handler, isFound, requireItem, type SitePart, toMarkup } from '../../site.ts'

const [FOR_YOU, , POPULAR] = [1, 2, 3]
const categories = topics.map(({ id, title }) => ({ cate_id: id, label: title }))
const mostViewedFirst = (a: SiteArticle, b: SiteArticle) => b.view_count - a.view_count

const article: SitePart = site => {
  const posts = articlesOf(site)
  const getArticles = () => posts.filter(({ is_photo }) => !is_photo)
  const saved = savedOf(site)
  const followed = followedOf(site)

  const toArticleRow = ({ by, topic, body: _, caption: _caption, ...article }: SiteArticle) => {
    const author = site.member(by)!
    return {
      ...article,
      channel_id: topic,
      channelId: topic,
      channel_title: findArticleTopic(topic)!.title,
      owner_id: by,
      owner_title: author.sTitle,
      owner_photo: author.imgIcon,
      owner_info: by === 6 ? 'Running coach in Oslo' : '',
    }
  }
  const withArticle = requireItem(({ iInsightId }) => posts.find(({ id }) => id === Number(iInsightId)))
  const serializeArticle = (article: SiteArticle) => {
    const reference = { iItemId: article.id, sItemType: 'channel_post' }
    const likes = reactionsOf(site)(reference, 'like')
    const place = posts.indexOf(article)
    return {
      ...toArticleRow(article),
      body: article.body,
      caption: article.caption,
      categories: topics.map(({ id, title }) => ({ id, label: title })),
      lastChannel: posts.slice(place + 1, place + 6).map(({ id, title, photo }, i) => ({
        iId: id,
        sTitle: title,
        sPhotoUrl: photo,
        active: i !== 2,
      })),
      is_save: saved.has(article.id),
      bCanSave: true,
      bIsLiked: likes.has(site.me.iUserId),
      iTotalLike: likes.size,
      iTotalComment: threadsOf(site).find(reference).length,
    }
  }
  const listArticles: Handler = ({ data: { iUserId, iPage, iLimit } }) => {
    const found = getArticles().filter(({ by, id }) => (iUserId ? by === Number(iUserId) : saved.has(id)))
    return getPage(found, iPage, iLimit).map(toArticleRow)
  }

  return {
    requests: {
      // The site sends `false` to members who have never chosen topics, and an empty list to those who have left all of
      // theirs. The stand-in doesn't know the difference, and sends `false` to both.
      'goal/postCategoriesGet': () => ({ categories, followingChannelIds: followed.size ? [...followed] : false }),
      'goal/listChannel': () =>
        topics.map(({ id, photo, title }) => ({ iChannelId: id, sPhotoUrl: photo, sTitle: title })),
      'goal/saveChannel': ({ data }) => data.channel.forEach((id: number) => followed.add(id)),
      'goal/insightSearch': ({ data: { sSearch, iCateId, iChannelId = iCateId, sType, sOrder, iPage, iLimit } }) => {
        const tab = Number(sType)
        const found = getArticles().filter(
          ({ title, body, topic }) =>
            isFound(sSearch, title, body) &&
            (!Number(iChannelId) || topic === Number(iChannelId)) &&
            (tab !== FOR_YOU || followed.has(topic)),
        )
        if (tab === POPULAR || sOrder === 'popular') found.sort(mostViewedFirst)
        return getPage(found, iPage, iLimit).map(toArticleRow)
      },
      'goal/insightFetch': listArticles,
      'goal/insightItem': withArticle(serializeArticle),
      'goal/channelGet': requireItem(({ iChannelId }) => findArticleTopic(iChannelId))(({ title }) => ({ title })),
      'goal/postUpdate': withArticle((article, { data }) => {
        article.title = toMarkup(data.sTitle)
        article.caption = toMarkup(data.sCaption)
        article.topic = Number(data.iCategoryId)
      }),
      // These two requests return the same topics and articles as those above, but with other names for the fields.
      'goal/getCategoryData': () => topics.map(({ id, title }) => ({ iId: id, sTitle: title })),
      'goal/articleListFetch': ({ data }) => {
        const found = getArticles().filter(
          ({ title, topic }) =>
            isFound(data.sSearch, title) && (!Number(data.iCategoryId) || topic === Number(data.iCategoryId)),
        )
        if (data.order === 'view_count') found.sort(mostViewedFirst)
        const rows = getPage(found, data.page, data.limit).map(article => {
          const { id, title, photo, timestamp, channel_title, ...row } = toArticleRow(article)
          return {
            ...row,
            iId: id,
            sTitle: title,
            sPhotoUrl: photo,
            iTimeStamp: timestamp,
            channelTitle: channel_title,
          }
        })
        return data.checkPage ? { iPage: Number(data.page), data: rows } : rows
      },
    },
  }
}

export default article
