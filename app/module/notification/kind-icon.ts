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

/** Returns the icon for a kind of notification: the first one above with a word that is a part of `sType`. */
export const getKindIcon = (sType: unknown): string =>
  icons.find(([words]) => words.test(readText(sType)))?.[1] ?? notificationsOutline
