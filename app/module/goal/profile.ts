import { defineAsyncComponent } from 'vue'
import type { ProfileParts } from '@/module/user/profile/parts'
import MentorPlansPreview from './plan/mentor-plans-preview.vue'
import MentorPlans from './plan/mentor-plans.vue'

export default {
  tabs: [{ id: 'goal-maps', label: 'Goal Maps', component: MentorPlans, preview: MentorPlansPreview, isMentors: true }],
  box: defineAsyncComponent(() => import('./community/post-box.vue')),
} satisfies ProfileParts
