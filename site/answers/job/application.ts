import { now } from '../../content/days.ts'
import { applicationsOf, jobsOf, type SiteApplication } from '../../content/jobs.ts'
import { serializeApplication } from '../../content/serialize-jobs.ts'
import { drop, getPage, requireItem, type SitePart, toMarkup } from '../../site.ts'

/** Job applications, which the owners of companies can read. */
const application: SitePart = site => {
  const applications = applicationsOf(site)
  const getJobs = (companyId: unknown) => jobsOf(site).filter(({ company }) => company === Number(companyId))
  /** False if the job was deleted. The application is still in `applications` then, but counts as deleted, too. */
  const hasJob = ({ job }: SiteApplication) => jobsOf(site).some(({ id }) => id === job)
  const withApplication = requireItem(({ iApplicationId }) =>
    applications.find(application => application.id === Number(iApplicationId) && hasJob(application)),
  )
  const serialize = (application: SiteApplication) => serializeApplication(site, application)
  const createStatusChangeHandler = (status: string) =>
    withApplication(application => {
      application.status = status
      return { aItem: serialize(application) }
    })

  return {
    requests: {
      'vtjobposting/form_search_applications': ({ data }) => ({
        job_options: getJobs(data.iCompanyId).map(({ id, title }) => ({ id: String(id), title })),
      }),
      'vtjobposting/fetch_applications': ({ data }) => {
        const jobs = getJobs(data.iCompanyId).filter(({ id }) => !data.iJobId || id === Number(data.iJobId))
        const found = applications.filter(({ job }) => jobs.some(({ id }) => id === job))
        return getPage(found, data.iPage, data.iLimit).map(serialize)
      },
      'vtjobposting/application_info': withApplication(serialize),
      'vtjobposting/reject_application': createStatusChangeHandler('rejected'),
      'vtjobposting/pass_application': createStatusChangeHandler('passed'),
      'vtjobposting/delete_application': withApplication(application => drop(applications, application)),
      'vtjobposting/add_note': withApplication(({ notes }, { data }) => {
        notes.unshift({ iNoteId: site.newId(), sContent: toMarkup(data.sContent), iTimestamp: now() })
        return { message: 'Your note was saved.' }
      }),
      'vtjobposting/delete_note': ({ data }) => {
        for (const { notes } of applications) {
          const note = notes.find(({ iNoteId }) => iNoteId === Number(data.iNoteId))
          if (note) drop(notes, note)
        }
      },
    },
  }
}

export default application
