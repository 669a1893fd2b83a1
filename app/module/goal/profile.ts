import { defineAsyncComponent } from 'vue'
import type { ProfileParts } from '@/module/user/profile/parts'
import MentorMapsPreview from './plan/mentor-maps-preview.vue'
import MentorMaps from './plan/mentor-maps.vue'

export default {
  tabs: [{ id: 'goal-maps', label: 'Goal Maps', component: MentorMaps, preview: MentorMapsPreview, isMentors: true }],
  box: defineAsyncComponent(() => import('./community/post-box.vue')),
} satisfies ProfileParts
