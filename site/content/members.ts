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

/** The sample members; the first one's sign-in is shown to whoever starts the app. */
export const members = (): SiteMember[] =>
  names.map((name, i) => {
    // Some have no picture.
    const picture = i % 4 === 3 ? '' : `/picture/member-${i + 1}.svg`
    return {
      iUserId: i + 1,
      sEmail:
        name
          .split(' ')[0]!
          .normalize('NFD')
          .replace(/[^a-z]/gi, '')
          .toLowerCase() + '@example.com',
      sPassword: 'aimwell',
      sFullName: name,
      sTitle: name,
      bTeamGoal: i === 0,
      profile: { first_name: name.split(' ')[0], last_name: name.split(' ').slice(1).join(' ') },
      imgIcon: picture,
      sProfilePhotoUrl: picture,
    }
  })

/** How records of other things name a member. */
export const toPerson = (member: SiteMember) => ({
  id: member.iUserId,
  type: 'user',
  title: member.sTitle,
  img: member.imgIcon,
})
