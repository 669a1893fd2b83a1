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

/** The icons for kinds of notifications. If several patterns match the name of a kind, the first one counts. */
const icons: [RegExp, string][] = [
  [/comment|discussion|note|message/, chatbubbleOutline],
  [/like|smiley/, heartOutline],
  [/complete/, checkmarkCircleOutline],
  [/friend|partner/, personOutline],
  [/team|group/, peopleOutline],
  [/insight|article|transformation/, bookOutline],
  [/goal|task|milestone/, flagOutline],
]

export const getNotificationIcon = (sType: unknown): string =>
  icons.find(([pattern]) => pattern.test(readText(sType)))?.[1] ?? notificationsOutline
