import type { ProfileParts } from '@/module/user/profile/parts'
import ArticlesPreview from './articles-preview.vue'
import MemberArticles from './member-articles.vue'

export default {
  tabs: [{ id: 'articles', label: 'Articles', component: MemberArticles, preview: ArticlesPreview }],
} satisfies ProfileParts
