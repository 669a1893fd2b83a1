import type { Site } from '../site.ts'
import { now } from './days.ts'
import { applicationsOf, companiesOf, industries, jobsOf, levels, type SiteCompany, type SiteJob } from './jobs.ts'

const findTitle = (options: { id: unknown; title: string }[], id: unknown) =>
  options.find(option => option.id === id)?.title ?? ''

export function serializeCompany(site: Site, company: SiteCompany, me: number) {
  const jobs = jobsOf(site).filter(job => job.company === company.id)
  const countJobs = (status: string) => jobs.filter(job => job.status === status).length
  const isOwner = company.owner === me
  return {
    iCompanyId: company.id,
    sTitle: company.title,
    aIndustry: [{ title: findTitle(industries, company.industry) }, ...(company.id % 3 ? [] : [{ title: 'Porto' }])],
    sLocation: company.place?.address ?? '',
    iTotalPublishedJobs: countJobs('published'),
    iTotalEndedJobs: countJobs('ended'),
    iTotalExpiredJobs: countJobs('expired'),
    iTotalDeniedJobs: countJobs('denied'),
    sStatus: company.status,
    coverImg: company.cover,
    sFullPhotoUrl: company.logo,
    sDescription: company.description,
    sWebsite: company.website,
    sSize: company.size.filter(size => size).join(' - '),
    fieldStructure: company.id % 2 ? '' : '<p><b>Founded in</b>: 1998</p><p><b>Dogs</b>: welcome</p>',
    aContact: company.contact,
    aInfo: company.info,
    iUserId: company.owner,
    bIsFollowing: company.followers.has(me),
    bCanClose: isOwner && company.status === 'published',
    bCanViewApplications: isOwner,
    bCanManagePostedJobs: isOwner,
    bCanEdit: isOwner,
    bCanDelete: isOwner,
  }
}

function formatSalary({ salary, currency }: SiteJob) {
  if (!salary) return 'Negotiable'
  const range = [salary.from, salary.to].filter(amount => amount).join(' - ')
  return range && `${range} ${currency}`
}

export function serializeJob(site: Site, job: SiteJob, me: number) {
  const company = companiesOf(site).find(({ id }) => id === job.company)
  const isOwner = company?.owner === me
  const isOpen = job.status === 'published'
  return {
    iJobId: job.id,
    sTitle: job.title,
    oCompany: company && {
      iCompanyId: company.id,
      sTitle: company.title,
      sModelType: 'vtjobposting_company',
      imgIcon: company.logo,
    },
    sLevel: findTitle(levels, job.level),
    sLocation: job.place?.address ?? '',
    sSalary: formatSalary(job),
    aIndustry: [{ title: findTitle(industries, job.industry) }],
    sDescription: job.description,
    sSkillExperience: job.skills,
    aInfo: job.id % 4 === 1 ? [{ header: 'Your first day', content: 'Begins at <b>ten</b>, with cake.' }] : [],
    sStatus: job.status,
    iTimeStamp: job.posted,
    sExpiredTimeStamp: job.expires,
    bIsExpired: job.expires > 0 && job.expires < now(),
    sAppliedTimeStamp: job.appliedBy.get(me) ?? 0,
    iUserId: company?.owner,
    bCanSave: isOpen && !isOwner && !job.savedBy.has(me),
    bCanViewApplication: isOwner,
    bCanEnd: isOwner && isOpen,
    bCanEdit: isOwner,
    bCanDelete: isOwner,
  }
}

export function serializeApplication(
  site: Site,
  { id, by, ...application }: ReturnType<typeof applicationsOf>[number],
) {
  const job = jobsOf(site).find(job => job.id === application.job)!
  const company = companiesOf(site).find(company => company.id === job.company)!
  const { sTitle: title, imgIcon: img } = site.member(by)!
  return {
    iApplicationId: id,
    user: { id: by, title, img },
    // The owner of the company, not the applicant.
    iUserId: company.owner,
    iTimeStamp: application.time,
    sStatus: application.status,
    aJob: { iJobId: job.id, sModelType: 'vtjobposting_job', sTitle: job.title },
    aCompany: { iCompanyId: company.id, sModelType: 'vtjobposting_company', sTitle: company.title },
    bCanViewVideoResume: !!application.video,
    bCanReject: application.status !== 'rejected',
    bCanPass: application.status !== 'passed',
    iVideoId: 0,
    ...application.video,
    sPhotoUrl: img,
    aFields: application.answers.map(([label, value]) => ({ label, value })),
    aNote: application.notes,
  }
}
