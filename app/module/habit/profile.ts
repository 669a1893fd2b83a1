import type { ProfileParts } from '@/module/user/profile/parts'
import HabitsPreview from './habits-preview.vue'
import MemberHabits from './member-habits.vue'

export default {
  tabs: [{ id: 'habits', label: 'Habits', component: MemberHabits, preview: HabitsPreview, isMentors: true }],
} satisfies ProfileParts
