import { checkmarkOutline, closeOutline, playSkipForwardOutline } from 'ionicons/icons'

/** What a member can say of a day. The numbers are the site's. */
export const marks = [
  { action: 1, status: 'done', text: 'Did', icon: checkmarkOutline },
  { action: 2, status: 'canceled', text: "Didn't Do", icon: closeOutline },
  { action: 3, status: 'skiped', text: 'Skip', icon: playSkipForwardOutline },
] as const
