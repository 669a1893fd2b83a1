import { blogCategories, blogsOf, serializeBlog, type SiteBlog } from '../content/blogs.ts'
import { now } from '../content/days.ts'
import { forSampleMember } from '../content/per-site.ts'
import { makePost, postsOf } from '../content/posts.ts'
import { type Call, drop, ensureMarkup, getPage, isFound, requireItem, type SitePart, toMarkup } from '../site.ts'

const privacies = [
  { id: 'everyone', title: 'Everyone' },
  { id: 'friends', title: 'Friends &amp; followers' },
  { id: 'only_me', title: 'Only Me' },
]
const choices = { categoryOptions: blogCategories, viewOptions: privacies, commentOptions: privacies }

const orders: Record<string, (blog: SiteBlog) => number> = {
  creation_date: ({ iTimeStamp }) => iTimeStamp,
  view_count: ({ iTotalView }) => iTotalView,
}

const blog: SitePart = site => {
  const blogs = blogsOf(site)
  const subscriptions = new Set(forSampleMember(site, [6]))
  const withBlog = requireItem(({ iEntryId }) => blogs.find(blog => blog.iEntryId === Number(iEntryId)))
  const serialize = (blog: SiteBlog) => serializeBlog(site, blog, subscriptions)

  const searchEntries = (data: Call['data'], isListed: (blog: SiteBlog) => unknown) => {
    const order = orders[data.sOrder]!
    const found = blogs
      .filter(isListed)
      .filter(({ sTitle, sBody }) => isFound(data.sSearch, sTitle, sBody))
      .filter(({ iCategoryId }) => !Number(data.iCategory) || iCategoryId === Number(data.iCategory))
      .sort((a, b) => order(b) - order(a))
    return getPage(found, data.iPage, data.iAmountOfEntry).map(serialize)
  }
  const readForm = ({ sTitle, sBody, iCategoryId, iDraft, sAuthView, sAuthComment }: Call['data']) => ({
    sTitle: toMarkup(sTitle),
    sBody: ensureMarkup(sBody),
    iCategoryId: Number(iCategoryId) || 0,
    bIsDraft: !!Number(iDraft),
    auth: { view: sAuthView, comment: sAuthComment },
  })

  /** Announces an entry in the news feed, unless it's still a draft. */
  const announce = (blog: SiteBlog) => {
    if (blog.bIsDraft) return
    const attachment = { sModelType: 'blog', ...serialize(blog) }
    postsOf(site).unshift(makePost(site.newId(), blog.by, { sActionType: 'blog_new', aAttachments: [attachment] }))
  }

  return {
    allows: ['blog.view', 'blog.create', 'blog.edit'],
    requests: {
      'blog/get': ({ data }) => searchEntries(data, ({ bIsDraft, bIsApproved = true }) => !bIsDraft && bIsApproved),
      'blog/my': ({ data, me }) => searchEntries(data, ({ by }) => by === me.iUserId),
      'blog/categories': () => blogCategories,
      'blog/view': withBlog(serialize),
      'blog/add_subscription': ({ data }) => {
        subscriptions.add(Number(data.iUserId))
        return { message: 'You will hear of new entries.' }
      },
      'blog/remove_subscription': ({ data }) => void subscriptions.delete(Number(data.iUserId)),
      'blog/publish': withBlog(blog => {
        blog.bIsDraft = false
        announce(blog)
        return { message: 'Your entry was published.' }
      }),
      'blog/delete': withBlog(blog => drop(blogs, blog)),
      'blog/formadd': () => choices,
      'blog/formedit': withBlog(blog => ({ ...serialize(blog), ...choices })),
      'blog/create': ({ data, me }) => {
        const blog = { iEntryId: site.newId(), by: me.iUserId, iTimeStamp: now(), iTotalView: 0, ...readForm(data) }
        blogs.unshift(blog)
        announce(blog)
        return { message: 'Your entry was saved.' }
      },
      'blog/edit': withBlog((blog, { data }) => {
        const wasDraft = blog.bIsDraft
        Object.assign(blog, readForm(data))
        if (wasDraft) announce(blog)
        return { message: 'Your entry was saved.' }
      }),
    },
  }
}

export default blog
