import type { PageTab } from '@/global/ui/page/foot-tabs.vue'
export const tabs: PageTab[] = [
  { label: 'All Resumes', address: '#/app/vtresume' },
  { label: 'My Resume', address: '#/app/vtresume_resume/my' },
  { label: 'Who viewed me', address: '#/app/vtresume/who-viewed-me' },
  { label: 'Favourite Resumes', address: '#/app/vtresume/favourite' },
  { label: 'Saved Resumes', address: '#/app/vtresume/save' },
  { label: 'FAQs', address: '#/app/vtresume/faqs' },
]
