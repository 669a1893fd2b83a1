import { companiesOf, industries, jobsOf, levels, type SiteCompany, type SiteJob } from '../../content/jobs.ts'
import { serializeCompany, serializeJob } from '../../content/serialize-jobs.ts'
import { type Call, drop, getPage, isFound, requireItem, type SitePart } from '../../site.ts'

export const types = [
  { id: 'full', title: 'Full Time' },
  { id: 'part', title: 'Part Time' },
]
export const currencies = [
  { id: 'USD', title: 'USD' },
  { id: 'EUR', title: 'EUR', is_default: true },
  { id: 'GBP', title: 'GBP' },
]

/** True if an address contains the last part of the place that the member searches for, such as its country. */
const isNear = (data: Call['data'], address = '') =>
  isFound(
    String(data.sLocationAddress ?? '')
      .split(', ')
      .at(-1),
    address,
  )
const matchesFilter = (wanted: unknown, value: unknown) =>
  !wanted || wanted === 'all' || String(wanted) === String(value)

const job: SitePart = site => {
  const companies = companiesOf(site)
  const jobs = jobsOf(site)
  const withCompany = requireItem(({ iCompanyId }) => companies.find(({ id }) => id === Number(iCompanyId)))
  const withJob = requireItem(({ iJobId }) => jobs.find(({ id }) => id === Number(iJobId)))
  const getCompanyTitle = (job: SiteJob) => companies.find(({ id }) => id === job.company)?.title ?? ''

  const createJobListHandler =
    (isListed: (job: SiteJob, me: number, data: Call['data']) => unknown) => (call: Call) => {
      const me = call.me.iUserId
      const found = jobs.filter(job => isListed(job, me, call.data))
      return getPage(found, call.data.iPage, call.data.iLimit).map(job => serializeJob(site, job, me))
    }
  const createCompanyListHandler =
    (isListed: (company: SiteCompany, me: number, data: Call['data']) => unknown) => (call: Call) => {
      const me = call.me.iUserId
      const found = companies.filter(company => isListed(company, me, call.data))
      return getPage(found, call.data.iPage, call.data.iLimit).map(company => serializeCompany(site, company, me))
    }
  /** Creates the handler of an action on a company, such as following it. The handler returns the changed company. */
  const createCompanyHandler = (run: (company: SiteCompany, me: number) => unknown) =>
    withCompany((company, { me }) => {
      run(company, me.iUserId)
      return { aItem: serializeCompany(site, company, me.iUserId) }
    })
  const createJobHandler = (run: (job: SiteJob, me: number) => unknown) =>
    withJob((job, { me }) => {
      run(job, me.iUserId)
      return { aItem: serializeJob(site, job, me.iUserId) }
    })

  return {
    requests: {
      'vtjobposting/form_search_jobs': () => ({
        industry_options: industries,
        level_options: levels,
        type_options: types,
        currency_options: currencies,
      }),
      'vtjobposting/fetch_jobs': createJobListHandler(
        (job, _me, data) =>
          job.status === 'published' &&
          isFound(data.sSearch, job.title) &&
          isFound(data.sCompanyName, getCompanyTitle(job)) &&
          matchesFilter(data.iIndustryId, job.industry) &&
          matchesFilter(data.sLevel, job.level) &&
          matchesFilter(data.sType, job.type) &&
          Number(job.salary?.to ?? Infinity) >= Number(data.sSalaryFrom) &&
          isNear(data, job.place?.address),
      ),
      'vtjobposting/fetch_applied_jobs': createJobListHandler((job, me) => job.appliedBy.has(me)),
      'vtjobposting/fetch_saved_jobs': createJobListHandler((job, me) => job.savedBy.has(me)),
      'vtjobposting/fetch_company_jobs': createJobListHandler(
        (job, _me, data) => job.company === Number(data.iCompanyId) && job.status === 'published',
      ),
      'vtjobposting/fetch_posted_jobs': createJobListHandler(
        (job, _me, data) =>
          job.company === Number(data.iCompanyId) &&
          isFound(data.sSearch, job.title) &&
          matchesFilter(data.sStatus, job.status),
      ),
      'vtjobposting/job_info': withJob((job, { me }) => serializeJob(site, job, me.iUserId)),
      'vtjobposting/save_job': createJobHandler((job, me) => job.savedBy.add(me)),
      'vtjobposting/end_job': createJobHandler(job => (job.status = 'ended')),
      'vtjobposting/delete_job': withJob(job => drop(jobs, job)),
      'vtjobposting/remove_applied_job': createJobHandler((job, me) => job.appliedBy.delete(me)),
      'vtjobposting/remove_saved_job': createJobHandler((job, me) => job.savedBy.delete(me)),

      'vtjobposting/form_search_companies': () => ({ industry_options: industries }),
      'vtjobposting/fetch_companies': createCompanyListHandler(
        (company, _me, data) =>
          company.status === 'published' &&
          isFound(data.sSearch, company.title) &&
          matchesFilter(data.iIndustryId, company.industry) &&
          isNear(data, company.place?.address),
      ),
      'vtjobposting/fetch_my_companies': createCompanyListHandler(({ owner }, me) => owner === me),
      'vtjobposting/fetch_following_companies': createCompanyListHandler(({ followers }, me) => followers.has(me)),
      'vtjobposting/company_info': withCompany((company, { me }) => serializeCompany(site, company, me.iUserId)),
      'vtjobposting/follow_company': createCompanyHandler((company, me) => company.followers.add(me)),
      'vtjobposting/unfollow_company': createCompanyHandler((company, me) => company.followers.delete(me)),
      'vtjobposting/close_company': createCompanyHandler(company => (company.status = 'closed')),
      'vtjobposting/delete_company': withCompany(company => {
        for (const job of jobs.filter(job => job.company === company.id)) drop(jobs, job)
        drop(companies, company)
      }),
    },
  }
}

export default job
