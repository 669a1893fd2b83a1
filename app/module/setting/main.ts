import { definePackage, type Screen } from '@/global/screens'

/** Forms aren't in the history, so going back never leads to one. */
const form = (path: string, component: Screen['component'], props?: Screen['props']): Screen => ({
  path: '/settings/' + path,
  component,
  props,
  history: false,
})

const profile = () => import('./privacy/profile-form')

export default definePackage({
  name: 'setting',
  screens: [
    { path: '/settings', component: () => import('./settings.vue') },
    form('general-email', () => import('./account/email-form')),
    form('general-locale', () => import('./account/locale-form')),
    form('general-timezone', () => import('./account/timezone-form')),
    form('privacy-view', profile, { kind: 'view' }),
    form('privacy-comment', profile, { kind: 'comment' }),
    {
      path: '/settings/privacy-block',
      component: () => import('./privacy/blocked-members.vue'),
    },
    form('privacy-activity', () => import('./privacy/activity-form')),
    form('privacy-browse', () => import('./privacy/search-form')),
    { path: '/settings/networks', component: () => import('./network/networks.vue') },
    form('notification-email', () => import('./notification-form')),
    form('password', () => import('./account/password-form')),
    { path: '/settings/delete-account', component: () => import('./delete-account.vue') },
  ],
})
