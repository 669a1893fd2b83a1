import { defineScreens } from '@/global/screens'
import { quotes, visionBoard } from './boards'

const importPostForm = () => import('./add-post.vue')
const importPostPage = () => import('./board-post-page.vue')
const history = { title: 'Post' } as const

export default defineScreens([
  {
    path: '/goal/boards',
    component: () => import('./vision-board.vue'),
    history: { title: 'Vision Board' },
  },
  { path: '/goal/board/add', component: importPostForm, props: { board: visionBoard }, history: false },
  {
    path: '/goal/board/:id',
    sample: '/goal/board/300',
    component: importPostPage,
    props: { board: visionBoard },
    history,
  },
  {
    path: '/goal/clipboards',
    component: () => import('./quotes.vue'),
    history: { title: 'Clipboard' },
  },
  { path: '/goal/clipboard/add', component: importPostForm, props: { board: quotes }, history: false },
  {
    path: '/goal/clipboard/:id',
    sample: '/goal/clipboard/702',
    component: importPostPage,
    props: { board: quotes },
    history,
  },
])
