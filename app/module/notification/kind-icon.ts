import {
  bookOutline,
  chatbubbleOutline,
  checkmarkCircleOutline,
  flagOutline,
  heartOutline,
  notificationsOutline,
  peopleOutline,
  personOutline,
} from 'ionicons/icons'
import { readText } from '@/global/request/values'

const icons: [RegExp, string][] = [
  [/comment|discussion|note|message/, chatbubbleOutline],
  [/like|smiley/, heartOutline],
  [/complete/, checkmarkCircleOutline],
  [/friend|partner/, personOutline],
  [/team|group/, peopleOutline],
  [/insight|article|transformation/, bookOutline],
  [/goal|task|milestone/, flagOutline],
]

/**
 * The icon for what has happened. `sType` is the site's name for it; the first icon with a word in that name counts.
 */
export const getKindIcon = (sType: unknown): string =>
  icons.find(([words]) => words.test(readText(sType)))?.[1] ?? notificationsOutline
