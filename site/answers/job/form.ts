import { now } from '../../content/days.ts'
import { companiesOf, industries, jobsOf, levels, type SiteCompany, type SiteJob } from '../../content/jobs.ts'
import { makePost, postsOf } from '../../content/posts.ts'
import { type Call, ensureMarkup, requireItem, type SitePart, toMarkup } from '../../site.ts'
import { currencies, types } from './job.ts'

const privacies = [
  { id: 'everyone', title: 'Everyone' },
  { id: 'friends', title: 'Friends &amp; followers' },
  { id: 'only_me', title: 'Only Me' },
]
const educations = [
  { id: 'none', title: 'None' },
  { id: 'school', title: 'Secondary School' },
  { id: 'degree', title: 'A Degree' },
]

const readPlace = ({ sLocationAddress, sLat, sLong }: Call['data']) =>
  sLocationAddress ? { address: sLocationAddress, lat: sLat, long: sLong } : undefined

const form: SitePart = site => {
  const companies = companiesOf(site)
  const jobs = jobsOf(site)
  const withCompany = requireItem(({ iCompanyId }) => companies.find(({ id }) => id === Number(iCompanyId)))
  const withJob = requireItem(({ iJobId }) => jobs.find(({ id }) => id === Number(iJobId)))

  const companyChoices = { industry_options: industries, view_options: privacies }
  const getJobFormOptions = (me: number) => ({
    company_options: companies.filter(({ owner }) => owner === me).map(({ id, title }) => ({ id, title })),
    industry_options: industries,
    level_options: levels,
    type_options: types,
    education_options: educations,
    currency_options: currencies,
    view_options: privacies,
    comment_options: privacies,
  })

  const readCompany = (data: Call['data'], old?: SiteCompany) => ({
    title: toMarkup(data.sTitle),
    description: ensureMarkup(data.sDescription),
    industry: Number(data.iIndustryId),
    place: readPlace(data),
    website: data.sWebsite ?? '',
    size: [data.sSizeFrom ?? '', data.sSizeTo ?? ''] as SiteCompany['size'],
    contact: {
      name: toMarkup(data.sContactName),
      email: data.sContactEmail,
      phone: data.sContactPhone,
      fax: data.sContactFax ?? '',
    },
    logo: data.sProfilePhoto ?? old?.logo ?? '',
    cover: data.sCoverPhoto ?? old?.cover ?? '',
    view: data.sAuthView,
  })
  const readJob = (data: Call['data']) => ({
    company: Number(data.iCompanyId),
    title: toMarkup(data.sTitle),
    description: ensureMarkup(data.sDescription),
    skills: ensureMarkup(data.sDesiredSkills),
    industry: Number(data.iIndustryId),
    level: data.sLevelId,
    type: data.sTypeId,
    language: toMarkup(data.sLanguage),
    education: data.sEducationId,
    salary: data.iNegotiable ? undefined : { from: data.sSalaryFrom ?? '', to: data.sSalaryTo ?? '' },
    currency: data.sCurrencyId,
    place: readPlace(data),
    view: data.sAuthView,
    comment: data.sAuthComment,
    tags: toMarkup(data.sTags),
  })

  /** Announces a new company or job in the news feed. */
  const addFeedPost = (by: number, type: string, attachment: object) =>
    postsOf(site).unshift(
      makePost(site.newId(), by, {
        sActionType: `${type}_create`,
        aAttachments: [{ sModelType: type, ...attachment }],
      }),
    )

  return {
    requests: {
      'vtjobposting/form_add_company': () => companyChoices,
      'vtjobposting/form_edit_company': withCompany(company => ({
        ...companyChoices,
        aItem: {
          iIndustryId: company.industry,
          sTitle: company.title,
          sDescription: company.description,
          sWebsite: company.website,
          sSizeFrom: company.size[0],
          sSizeTo: company.size[1],
          aContact: company.contact,
          sAuthView: company.view,
          sLocation: company.place?.address ?? '',
          sLat: company.place?.lat,
          sLong: company.place?.long,
        },
      })),
      'vtjobposting/add_company': ({ data, me }) => {
        const company = {
          id: site.newId(),
          owner: me.iUserId,
          status: 'published',
          info: [],
          followers: new Set<number>(),
          ...readCompany(data),
        }
        companies.unshift(company)
        const { id: iCompanyId, title: sTitle, description: sDescription } = company
        addFeedPost(me.iUserId, 'vtjobposting_company', { iCompanyId, sTitle, sDescription })
        return { iCompanyId, message: 'Your company was created.' }
      },
      'vtjobposting/edit_company': withCompany((company, { data }) => {
        Object.assign(company, readCompany(data, company))
        return { message: 'Your company was saved.' }
      }),

      'vtjobposting/form_add_job': ({ me }) => getJobFormOptions(me.iUserId),
      'vtjobposting/form_edit_job': withJob((job, { me }) => ({
        ...getJobFormOptions(me.iUserId),
        aItem: {
          oCompany: { iCompanyId: job.company },
          sTitle: job.title,
          sDescription: job.description,
          sSkillExperience: job.skills,
          iIndustryId: job.industry,
          iLevel: job.level,
          iJobType: job.type,
          sLanguagePreferer: job.language,
          sEducationPrefer: job.education,
          fSalaryFrom: Number(job.salary?.from ?? 0),
          fSalaryTo: Number(job.salary?.to ?? 0),
          sSalaryCurrency: job.currency,
          bIsNegotiable: !job.salary,
          aLocation: { country: 'PT' },
          sAuthView: job.view,
          sAuthComment: job.comment,
          sTags: job.tags,
          sLocation: job.place?.address ?? '',
          sLat: job.place?.lat,
          sLong: job.place?.long,
        },
      })),
      'vtjobposting/add_job': ({ data, me }) => {
        const job: SiteJob = {
          id: site.newId(),
          status: 'published',
          posted: now(),
          expires: now() + 30 * 86_400,
          savedBy: new Set(),
          appliedBy: new Map(),
          ...readJob(data),
        }
        jobs.unshift(job)
        const { id: iJobId, title: sTitle, description: sDescription } = job
        addFeedPost(me.iUserId, 'vtjobposting_job', { iJobId, sTitle, sDescription })
        return { iJobId, message: 'Your job was created.' }
      },
      'vtjobposting/edit_job': withJob((job, { data }) => {
        Object.assign(job, readJob(data))
        return { message: 'Your job was saved.' }
      }),
    },
  }
}

export default form
