import { defineAsyncComponent } from 'vue'
import type { ProfileParts } from '@/module/user/profile/parts'
import HabitsPreview from './habit/habits-preview.vue'
import MemberHabits from './habit/member-habits.vue'
import ArticlesPreview from './article/articles-preview.vue'
import MemberArticles from './article/member-articles.vue'
import MentorMapsPreview from './plan/mentor-maps-preview.vue'
import MentorMaps from './plan/mentor-maps.vue'

export default {
  tabs: [
    { id: 'goal-maps', label: 'Goal Maps', component: MentorMaps, preview: MentorMapsPreview, isMentors: true },
    { id: 'habits', label: 'Habits', component: MemberHabits, preview: HabitsPreview, isMentors: true },
    { id: 'articles', label: 'Articles', component: MemberArticles, preview: ArticlesPreview },
  ],
  box: defineAsyncComponent(() => import('./community/post-box.vue')),
} satisfies ProfileParts
