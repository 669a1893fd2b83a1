import { definePackage, type Screen } from '@/global/screens'

/** Forms aren't in the history, so going back never leads to one. */
const getFormScreen = (subpath: string, component: Screen['component'], props?: Screen['props']): Screen => ({
  path: '/settings/' + subpath,
  component,
  props,
  history: false,
})

const importProfileForm = () => import('./privacy/profile-form')

export default definePackage({
  name: 'setting',
  screens: [
    { path: '/settings', component: () => import('./settings.vue') },
    getFormScreen('general-email', () => import('./account/email-form')),
    getFormScreen('general-locale', () => import('./account/locale-form')),
    getFormScreen('general-timezone', () => import('./account/timezone-form')),
    getFormScreen('privacy-view', importProfileForm, { kind: 'view' }),
    getFormScreen('privacy-comment', importProfileForm, { kind: 'comment' }),
    { path: '/settings/privacy-block', component: () => import('./privacy/blocked-members.vue') },
    getFormScreen('privacy-activity', () => import('./privacy/activity-form')),
    getFormScreen('privacy-browse', () => import('./privacy/search-form')),
    { path: '/settings/networks', component: () => import('./network/networks.vue') },
    getFormScreen('notification-email', () => import('./notification-form')),
    getFormScreen('password', () => import('./account/password-form')),
    { path: '/settings/delete-account', component: () => import('./delete-account.vue') },
  ],
})
