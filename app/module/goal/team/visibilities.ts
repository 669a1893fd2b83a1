import { lockClosedOutline, peopleOutline } from 'ionicons/icons'
import type { Option } from '@/global/base/form/form-settings'

/** The options for who can see a goal of a team. */
export const visibilities: Option[] = [
  [0, 'Private Visibility. Only the team members you add to this goal can view it.', lockClosedOutline],
  [
    1,
    'Team Visibility. The goal will be visible to the entire team, but only the team members added to the goal can engage with it.',
    peopleOutline,
  ],
]
