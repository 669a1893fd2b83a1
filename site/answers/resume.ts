import { toPerson } from '../content/members.ts'
import { forSampleMember } from '../content/per-site.ts'
import { industries, resumesOf, type SiteResume, type SiteSkill } from '../content/resumes.ts'
import { type Call, getPage, isFound, requireItem, type SitePart } from '../site.ts'

const questions = [
  [
    'Where do I write my resume?',
    'On the site, under “My account”. <b>The app shows it as soon as you have saved it.</b>',
  ],
  [
    'Who sees my telephone number?',
    'Whoever you allow to. See <a href="https://example.com/privacy">the privacy settings</a>.',
  ],
  ['Can I find out who has looked at it &amp; when?', 'Yes, under “Who viewed me”.'],
].map(([sTitle, sAnswer]) => ({ sTitle, sAnswer }))

const sectionNames =
  'summary experience skill education publication language certification honor_award course project contact recommendation'

const resume: SitePart = site => {
  const resumes = resumesOf(site)
  const withResume = requireItem(({ iResumeId }) => resumes.find(({ id }) => id === Number(iResumeId)))

  const serializeSkill = ({ id, title, others, endorsers }: SiteSkill, me: number) => ({
    iSkillId: id,
    sTitle: title,
    iTotalEndorses: endorsers.size + others,
    aEndorsesUsers: [...endorsers].map(member => toPerson(site.member(member)!)),
    bIsEndorsed: endorsers.has(me),
  })

  const serializeResume = (resume: SiteResume, me: number) => {
    const { id, owner, title, company, location, industry } = resume
    const member = site.member(owner)!
    return {
      iResumeId: id,
      sName: member.sTitle,
      sTitle: title,
      sCompany: company,
      sLocation: location,
      sIndustry: industries.find(other => other.id === industry)?.title,
      sPhotoUrl: member.imgIcon,
      sFullPhotoUrl: member.sProfilePhotoUrl,
      user: toPerson(member),
      bCanSave: owner !== me,
      bIsSaved: resume.savedBy.has(me) ? 1 : 0,
      bCanFavourite: owner !== me,
      bIsFavourited: resume.favouriteOf.has(me),
    }
  }
  const serializeWithSections = (resume: SiteResume, me: number) => ({
    ...serializeResume(resume, me),
    ...resume.sections,
    sCurrentExperiences: resume.company,
    sPreviousExperiences: resume.owner === 2 ? 'MS Nordlys, Cantina da Avó' : '',
    sEducation: resume.owner === 2 ? 'Escola de Hotelaria do Porto' : '',
    aSkills: resume.skills.map(skill => serializeSkill(skill, me)),
    aPermissions: Object.fromEntries(sectionNames.split(' ').map(name => [name, !resume.hidden.includes(name)])),
  })

  const viewers = [
    ...site.members
      .filter(member => member !== site.me)
      .slice(0, 5)
      .map(({ iUserId, sTitle, sProfilePhotoUrl }, i) => ({
        sModelType: 'user',
        iResumeId: 0,
        iUserId,
        sTitle,
        sProfilePhotoUrl,
        sLocation: i % 2 ? '' : 'Porto, Portugal',
        text2: i ? `Viewed ${i + 1} times` : 'Viewed once',
      })),
    {
      sModelType: 'vtresume_more_viewer',
      text1: 'And 12 more people',
      text2: 'who were not signed in',
      sFullPhotoUrl: '/picture/town-viewers.svg',
    },
  ]

  const views: Record<string, (resume: SiteResume, me: number) => boolean> = {
    favourite: ({ favouriteOf }, me) => favouriteOf.has(me),
    save: ({ savedBy }, me) => savedBy.has(me),
  }
  const matchesSearch = ({ owner, title, company, location, industry }: SiteResume, data: Call['data']) =>
    isFound(data.sSearch, site.member(owner)!.sTitle, title, company) &&
    isFound(data.sHeadline, title) &&
    isFound(data.sJobTitle, title) &&
    isFound(data.sCompany, company) &&
    (!Number(data.iIndustryId) || industry === Number(data.iIndustryId)) &&
    String(data.sLocationAddress ?? '')
      .split(', ')
      .some(part => isFound(part, location))

  /** Creates the handler of an action on a resume, such as saving it for later. The handler returns the changed resume. */
  const createResumeHandler = (message: string, run: (resume: SiteResume, me: number) => unknown) =>
    withResume((resume, { me }) => {
      run(resume, me.iUserId)
      return { message, aItem: serializeResume(resume, me.iUserId) }
    })
  const createEndorsementHandler = (run: (endorsers: Set<number>, me: number) => unknown) =>
    withResume(({ skills }, { me, data }) => {
      const skill = skills.find(({ id }) => id === Number(data.iSkillId))!
      run(skill.endorsers, me.iUserId)
      return { aItem: serializeSkill(skill, me.iUserId) }
    })

  return {
    allows: ['vtresume_resume.view'],
    requests: {
      'vtresume/form_search': () => ({ industryOptions: industries }),
      'vtresume/who_viewed_me_status': () =>
        forSampleMember(site, ['<b>17 people</b> have looked at your resume in the last 30 days.']).join(),
      'vtresume/fetch_faqs': () => questions,
      'vtresume/fetch': ({ data, me: { iUserId } }) => {
        const { sView, iPage, iLimit } = data
        if (sView === 'who-viewed-me') return getPage<object>(forSampleMember(site, viewers), iPage, iLimit)
        const found = resumes.filter(
          resume => (views[sView]?.(resume, iUserId) ?? resume.owner !== iUserId) && matchesSearch(resume, data),
        )
        return getPage(found, iPage, iLimit).map(resume => serializeResume(resume, iUserId))
      },
      'vtresume/detail': call => {
        const { data, me } = call
        if (Number(data.iResumeId)) return withResume(resume => serializeWithSections(resume, me.iUserId))(call)
        const own = resumes.find(({ owner }) => owner === me.iUserId)
        return own ? serializeWithSections(own, me.iUserId) : { bNoSelfResume: true }
      },

      'vtresume/save': createResumeHandler('The resume was saved.', ({ savedBy }, me) => savedBy.add(me)),
      'vtresume/un_save': createResumeHandler('', ({ savedBy }, me) => savedBy.delete(me)),
      'vtresume/favourite': createResumeHandler('It is one of your favourites.', ({ favouriteOf }, me) =>
        favouriteOf.add(me),
      ),
      'vtresume/un_favourite': createResumeHandler('', ({ favouriteOf }, me) => favouriteOf.delete(me)),
      'vtresume/endorse': createEndorsementHandler((endorsers, me) => endorsers.add(me)),
      'vtresume/unendorse': createEndorsementHandler((endorsers, me) => endorsers.delete(me)),
    },
  }
}

export default resume
