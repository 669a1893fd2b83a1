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
import { readText } from '@/global/base/item/values'

const icons: [RegExp, string][] = [
  [/comment|discussion|note|message/, chatbubbleOutline],
  [/like|smiley/, heartOutline],
  [/complete/, checkmarkCircleOutline],
  [/friend|partner/, personOutline],
  [/team|group/, peopleOutline],
  [/insight|article|transformation/, bookOutline],
  [/goal|task|milestone/, flagOutline],
]

/** For what has happened, by the site's name for its kind: the first whose word that holds. */
export const getKindIcon = (sType: unknown): string =>
  icons.find(([words]) => words.test(readText(sType)))?.[1] ?? notificationsOutline
