import { briefcaseOutline } from 'ionicons/icons'
import { definePackage, type Screen } from '@/global/screens'

const home = { page: 'jobs', history: { title: 'Job Posting', isRoot: true } } satisfies Partial<Screen>
const jobs = { component: () => import('./jobs.vue'), ...home }
const companies = { component: () => import('./company/companies.vue'), ...home }
const company = { component: () => import('./company/company-page.vue'), page: 'company' } satisfies Partial<Screen>
const jobForm = { component: () => import('./job-form'), history: false } satisfies Partial<Screen>
const companyForm = { component: () => import('./company/company-form'), history: false } satisfies Partial<Screen>
const applications = { component: () => import('./application/applications.vue') }

export default definePackage({
  name: 'job',
  feed: () => import('./feed'),
  menu: [{ label: 'Job Posting', icon: briefcaseOutline, address: '#/app/vtjobposting_jobs' }],
  screens: [
    { name: 'vtjobpostingJobs', path: '/vtjobposting_jobs', ...jobs },
    { name: 'vtjobpostingAppliedJobs', path: '/vtjobposting_jobs/applied', props: { view: 'applied' }, ...jobs },
    { name: 'vtjobpostingSavedJobs', path: '/vtjobposting_jobs/saved', props: { view: 'saved' }, ...jobs },
    { name: 'vtjobpostingCompanies', path: '/vtjobposting_companies', ...companies },
    { name: 'vtjobpostingMyCompanies', path: '/vtjobposting_companies/my', props: { view: 'my' }, ...companies },
    {
      name: 'vtjobpostingFollowingCompanies',
      path: '/vtjobposting_companies/following',
      props: { view: 'following' },
      ...companies,
    },
    {
      name: 'vtjobpostingCompanyInfo',
      path: '/vtjobposting_company/:iCompanyId',
      sample: '/vtjobposting_company/1102',
      props: { tab: 'info' },
      ...company,
    },
    {
      name: 'vtjobpostingCompanyUpdates',
      path: '/vtjobposting_company/:iCompanyId/updates',
      sample: '/vtjobposting_company/1102/updates',
      props: { tab: 'updates' },
      ...company,
    },
    {
      name: 'vtjobpostingCompanyJobs',
      path: '/vtjobposting_company/:iCompanyId/jobs',
      sample: '/vtjobposting_company/1102/jobs',
      props: { tab: 'jobs' },
      ...company,
    },
    {
      name: 'vtjobpostingJobDetail',
      path: '/vtjobposting_job/:iJobId',
      sample: '/vtjobposting_job/1201',
      component: () => import('./job-page.vue'),
    },
    { name: 'vtjobpostingJobAdd', path: '/vtjobposting_jobs/add', ...jobForm },
    {
      name: 'vtjobpostingJobEdit',
      path: '/vtjobposting_job/:iJobId/edit',
      sample: '/vtjobposting_job/1202/edit',
      ...jobForm,
    },
    { name: 'vtjobpostingCompanyAdd', path: '/vtjobposting_companies/add', ...companyForm },
    {
      name: 'vtjobpostingCompanyEdit',
      path: '/vtjobposting_company/:iCompanyId/edit',
      sample: '/vtjobposting_company/1102/edit',
      ...companyForm,
    },
    {
      name: 'vtjobpostingCompanyPostedJobs',
      path: '/vtjobposting_company/:iCompanyId/posted_jobs',
      sample: '/vtjobposting_company/1102/posted_jobs',
      component: () => import('./company/posted-jobs.vue'),
    },
    {
      name: 'vtjobpostingApplications',
      path: '/vtjobposting_applications/:iCompanyId',
      sample: '/vtjobposting_applications/1102',
      ...applications,
    },
    {
      name: 'vtjobpostingJobApplications',
      path: '/vtjobposting_applications/:iCompanyId/:iJobId',
      sample: '/vtjobposting_applications/1102/1202',
      ...applications,
    },
    {
      name: 'vtjobpostingApplicationDetail',
      path: '/vtjobposting_jobapply/:iApplicationId',
      sample: '/vtjobposting_jobapply/1301',
      component: () => import('./application/application-page.vue'),
    },
    {
      name: 'vtjobpostingApplicationAddNote',
      // A name may be missing.
      path: '/vtjobposting_jobapply/:iApplicationId/add_note/:sPosterTitle(.*)',
      sample: '/vtjobposting_jobapply/1301/add_note/Ana%20Prado',
      component: () => import('./application/add-note.vue'),
      history: false,
    },
  ],
})
