import { createOutline } from 'ionicons/icons'
import { definePackage, type Screen } from '@/global/screens'

const home = {
  component: () => import('./blogs.vue'),
  page: 'blogs',
  permission: 'blog.view',
  history: { title: 'Blogs', isRoot: true },
} satisfies Partial<Screen>

const form = { component: () => import('./blog-form'), history: false } satisfies Partial<Screen>

const detail = { component: () => import('./blog-page.vue'), permission: 'blog.view' } satisfies Partial<Screen>

export default definePackage({
  name: 'blog',
  feed: () => import('./feed'),
  menu: [{ label: 'Blogs', icon: createOutline, address: '#/app/blogs', permission: 'blog.view' }],
  screens: [
    { path: '/blogs', ...home },
    { path: '/blogs/my', props: { isMine: true }, ...home },
    { path: '/blogs/add', permission: 'blog.create', ...form },
    { path: '/blog/:id', alias: '/vtblog/:id', sample: '/blog/901', ...detail },
    { path: '/blog/:id/edit', sample: '/blog/902/edit', permission: 'blog.edit', ...form },
  ],
})
