import { checkmarkOutline, closeOutline, playSkipForwardOutline } from 'ionicons/icons'

/** The marks that a day can get. `action` is the site's number for each. */
export const marks = [
  { action: 1, status: 'done', text: 'Did', icon: checkmarkOutline },
  { action: 2, status: 'canceled', text: "Didn't Do", icon: closeOutline },
  { action: 3, status: 'skiped', text: 'Skip', icon: playSkipForwardOutline },
] as const
