export interface SiteMember {
  iUserId: number
  sEmail: string
  sPassword: string
  sFullName: string
  sTitle: string
  imgIcon: string
  sProfilePhotoUrl: string
  [field: string]: any
}

const names = [
  'Joana Reis',
  'Ana Prado',
  'Marco Bellini',
  'Priya Raman',
  'Tomás Oliveira',
  'Ingrid Solberg',
  'Kofi Mensah',
  'Yuki Tanaka',
  'Léa Fontaine',
  'Sam O’Connor',
  'Wilhelmina Featherstonehaugh-Montgomery of the Northern Valleys',
  'Noor Haddad',
  'Pablo Ruiz',
  'Ellen Vos',
]

export const createDefaultSettings = (email: string) => ({
  email,
  timezone: 'Europe/London',
  sTimezone: 'London',
  sLocale: 'en_GB',
  locale: 'en',
  auth_view: 'everyone',
  sauth_view: 'Everyone',
  auth_comment: 'member',
  sauth_comment: 'Friends Only',
  search: 0,
})

/** Creates the sample members. The first one is "the sample member", as whom `npm start` suggests to sign in. */
export const createSampleMembers = (): SiteMember[] =>
  names.map((name, i) => {
    // Some members have no picture.
    const picture = i % 4 === 3 ? '' : `/picture/member-${i + 1}.svg`
    const [firstName = '', ...lastNames] = name.split(' ')
    const sEmail =
      firstName
        .normalize('NFD')
        .replace(/[^a-z]/gi, '')
        .toLowerCase() + '@example.com'
    return {
      iUserId: i + 1,
      sEmail,
      sPassword: 'aimwell',
      sFullName: name,
      sTitle: name,
      bTeamGoal: i === 0,
      bAdmin: i === 0,
      profile: { first_name: firstName, last_name: lastNames.join(' ') },
      setting: createDefaultSettings(sEmail),
      imgIcon: picture,
      sProfilePhotoUrl: picture,
    }
  })

/** Returns a member's short record, as it's contained in posts, comments and other records. */
export const toPerson = (member: SiteMember) => ({
  id: member.iUserId,
  type: 'user',
  title: member.sTitle,
  img: member.imgIcon,
})
