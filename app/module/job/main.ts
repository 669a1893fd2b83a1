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
    { path: '/vtjobposting_jobs', ...jobs },
    { path: '/vtjobposting_jobs/applied', props: { view: 'applied' }, ...jobs },
    { path: '/vtjobposting_jobs/saved', props: { view: 'saved' }, ...jobs },
    { path: '/vtjobposting_companies', ...companies },
    { path: '/vtjobposting_companies/my', props: { view: 'my' }, ...companies },
    {
      path: '/vtjobposting_companies/following',
      props: { view: 'following' },
      ...companies,
    },
    {
      path: '/vtjobposting_company/:iCompanyId',
      sample: '/vtjobposting_company/1102',
      props: { tab: 'info' },
      ...company,
    },
    {
      path: '/vtjobposting_company/:iCompanyId/updates',
      sample: '/vtjobposting_company/1102/updates',
      props: { tab: 'updates' },
      ...company,
    },
    {
      path: '/vtjobposting_company/:iCompanyId/jobs',
      sample: '/vtjobposting_company/1102/jobs',
      props: { tab: 'jobs' },
      ...company,
    },
    {
      path: '/vtjobposting_job/:iJobId',
      sample: '/vtjobposting_job/1201',
      component: () => import('./job-page.vue'),
    },
    { path: '/vtjobposting_jobs/add', ...jobForm },
    {
      path: '/vtjobposting_jobs/add/:iCompanyId',
      sample: '/vtjobposting_jobs/add/1102',
      ...jobForm,
    },
    {
      path: '/vtjobposting_job/:iJobId/edit',
      sample: '/vtjobposting_job/1202/edit',
      ...jobForm,
    },
    { path: '/vtjobposting_companies/add', ...companyForm },
    { path: '/vtjobposting_companies/add/for_job', props: { isForJob: true }, ...companyForm },
    {
      path: '/vtjobposting_company/:iCompanyId/edit',
      sample: '/vtjobposting_company/1102/edit',
      ...companyForm,
    },
    {
      path: '/vtjobposting_company/:iCompanyId/posted_jobs',
      sample: '/vtjobposting_company/1102/posted_jobs',
      component: () => import('./company/posted-jobs.vue'),
    },
    {
      path: '/vtjobposting_applications/:iCompanyId',
      sample: '/vtjobposting_applications/1102',
      ...applications,
    },
    {
      path: '/vtjobposting_applications/:iCompanyId/:iJobId',
      sample: '/vtjobposting_applications/1102/1202',
      ...applications,
    },
    {
      path: '/vtjobposting_jobapply/:iApplicationId',
      sample: '/vtjobposting_jobapply/1301',
      component: () => import('./application/application-page.vue'),
    },
    {
      // With `.*`, because the applicant's name may be empty.
      path: '/vtjobposting_jobapply/:iApplicationId/add_note/:sPosterTitle(.*)',
      sample: '/vtjobposting_jobapply/1301/add_note/Ana%20Prado',
      component: () => import('./application/add-note.vue'),
      history: false,
    },
  ],
})
