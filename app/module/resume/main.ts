import { documentTextOutline } from 'ionicons/icons'
import { definePackage, type Screen } from '@/global/screens'
import { tabs } from './tabs'

/** The resume that the tests open. */
const SAMPLE_ID = 1402
const home = { page: 'resumes', history: { title: 'Resume', isRoot: true } } satisfies Partial<Screen>
const list = {
  component: () => import('./resumes.vue'),
  permission: 'vtresume_resume.view',
  ...home,
} satisfies Partial<Screen>
const page = { component: () => import('./resume-page.vue') } satisfies Partial<Screen>

/**
 * The sections of a resume, each of which has a screen of its own. They aren't read from `sections.ts`, because that file
 * loads only with these screens.
 */
const sections = [
  'awards',
  'courses',
  'information',
  'publications',
  'recommendations',
  'skills',
  'summary',
  'education',
  'languages',
  'certifications',
  'experience',
  'projects',
]

export default definePackage({
  name: 'resume',
  feed: () => import('./feed'),
  menu: [{ label: 'Resume', icon: documentTextOutline, address: '#/app/vtresume', permission: list.permission }],
  screens: [
    { path: '/vtresume', ...list },
    {
      path: '/vtresume/faqs',
      component: () => import('@/global/ui/page/faq-page.vue'),
      props: { title: 'Resume', api: 'vtresume/fetch_faqs', tabs },
      ...home,
    },
    { path: '/vtresume/:view', sample: '/vtresume/who-viewed-me', ...list },
    { path: '/vtresume_resume/my', ...page },
    { path: '/vtresume_resume/:id', sample: `/vtresume_resume/${SAMPLE_ID}`, ...page },
    ...sections.map((name): Screen => ({
      path: `/vtresume_resume/:id/${name}`,
      sample: `/vtresume_resume/${SAMPLE_ID}/${name}`,
      component: () => import('./section-page.vue'),
      props: { name },
    })),
  ],
})
