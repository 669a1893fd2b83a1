import type { English } from '@/global/language/language'

/** The time zones that the site knows. `offset` is UTC minus local time in minutes, without summer time. */
interface TimeZone {
  key: string
  val: English
  offset: number
}

const rows: [key: string, val: English, offset: number][] = [
  ['US/Pacific', '(UTC-8) Pacific Time (US & Canada)', 480],
  ['US/Mountain', '(UTC-7) Mountain Time (US & Canada)', 420],
  ['US/Central', '(UTC-6) Central Time (US & Canada)', 360],
  ['US/Eastern', '(UTC-5) Eastern Time (US & Canada)', 300],
  ['America/Halifax', '(UTC-4)  Atlantic Time (Canada)', 240],
  ['America/Anchorage', '(UTC-9)  Alaska (US & Canada)', 540],
  ['Pacific/Honolulu', '(UTC-10) Hawaii (US)', 600],
  ['Pacific/Samoa', '(UTC-11) Midway Island, Samoa', 660],
  ['Etc/GMT-12', '(UTC-12) Eniwetok, Kwajalein', 720],
  ['Canada/Newfoundland', '(UTC-3:30) Canada/Newfoundland', 210],
  ['America/Buenos_Aires', '(UTC-3) Brasilia, Buenos Aires, Georgetown', 180],
  ['Atlantic/South_Georgia', '(UTC-2) Mid-Atlantic', 120],
  ['Atlantic/Azores', '(UTC-1) Azores, Cape Verde Is.', 60],
  ['Europe/London', 'Greenwich Mean Time (Lisbon, London)', 0],
  ['Europe/Berlin', '(UTC+1) Amsterdam, Berlin, Paris, Rome, Madrid', -60],
  ['Europe/Athens', '(UTC+2) Athens, Helsinki, Istanbul, Cairo, E. Europe', -120],
  ['Europe/Moscow', '(UTC+3) Baghdad, Kuwait, Nairobi, Moscow', -180],
  ['Iran', '(UTC+3:30) Tehran', -210],
  ['Asia/Dubai', '(UTC+4) Abu Dhabi, Kazan, Muscat', -240],
  ['Asia/Kabul', '(UTC+4:30) Kabul', -270],
  ['Asia/Yekaterinburg', '(UTC+5) Islamabad, Karachi, Tashkent', -300],
  ['Asia/Calcutta', '(UTC+5:30) Bombay, Calcutta, New Delhi', -330],
  ['Asia/Katmandu', '(UTC+5:45) Nepal', -345],
  ['Asia/Omsk', '(UTC+6) Almaty, Dhaka', -360],
  ['Indian/Cocos', '(UTC+6:30) Cocos Islands, Yangon', -390],
  ['Asia/Krasnoyarsk', '(UTC+7) Bangkok, Jakarta, Hanoi', -420],
  ['Asia/Hong_Kong', '(UTC+8) Beijing, Hong Kong, Singapore, Taipei', -480],
  ['Asia/Tokyo', '(UTC+9) Tokyo, Osaka, Sapporo, Seoul, Yakutsk', -540],
  ['Australia/Adelaide', '(UTC+9:30) Adelaide, Darwin', -570],
  ['Australia/Sydney', '(UTC+10) Brisbane, Melbourne, Sydney, Guam', -600],
  ['Asia/Magadan', '(UTC+11) Magadan, Solomon Is., New Caledonia', -660],
  ['Pacific/Auckland', '(UTC+12) Fiji, Kamchatka, Marshall Is., Wellington', -720],
]

export const timeZones: TimeZone[] = rows.map(([key, val, offset]) => ({ key, val, offset }))

/** The device's own zone, as the site names it. */
export function findTimeZone(): string {
  const year = new Date().getFullYear()
  // Summer time makes the offset smaller, in January on the southern half of the earth.
  const offset = Math.max(...[0, 6].map(month => new Date(year, month, 1).getTimezoneOffset()))
  return (timeZones.find(zone => zone.offset === offset) ?? timeZones[0]!).key
}
