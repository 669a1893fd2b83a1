/** The time zones that the site knows: UTC minus local time in minutes, without summer time. */
const offsets = {
  'US/Pacific': 480,
  'US/Mountain': 420,
  'US/Central': 360,
  'US/Eastern': 300,
  'America/Halifax': 240,
  'America/Anchorage': 540,
  'Pacific/Honolulu': 600,
  'Pacific/Samoa': 660,
  'Etc/GMT-12': 720,
  'Canada/Newfoundland': 210,
  'America/Buenos_Aires': 180,
  'Atlantic/South_Georgia': 120,
  'Atlantic/Azores': 60,
  'Europe/London': 0,
  'Europe/Berlin': -60,
  'Europe/Athens': -120,
  'Europe/Moscow': -180,
  Iran: -210,
  'Asia/Dubai': -240,
  'Asia/Kabul': -270,
  'Asia/Yekaterinburg': -300,
  'Asia/Calcutta': -330,
  'Asia/Katmandu': -345,
  'Asia/Omsk': -360,
  'Indian/Cocos': -390,
  'Asia/Krasnoyarsk': -420,
  'Asia/Hong_Kong': -480,
  'Asia/Tokyo': -540,
  'Australia/Adelaide': -570,
  'Australia/Sydney': -600,
  'Asia/Magadan': -660,
  'Pacific/Auckland': -720,
}
export type TimeZone = keyof typeof offsets

/** The device's own zone, as the site names it, or the nearest one that it knows. */
export function guessTimeZone(): TimeZone {
  const year = new Date().getFullYear()
  // The larger offset of January and July is the one without summer time, because summer time makes it smaller.
  const ownOffset = Math.max(...[0, 6].map(month => new Date(year, month, 1).getTimezoneOffset()))
  const getDistance = (zone: TimeZone) => Math.abs(offsets[zone] - ownOffset)
  const zones = Object.keys(offsets) as TimeZone[]
  return zones.reduce((best, zone) => (getDistance(zone) < getDistance(best) ? zone : best))
}
