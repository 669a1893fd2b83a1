import { definePackage, type Screen } from '@/global/screens'

/** No way back leads to a form. */
const form = (name: string, path: string, component: Screen['component'], props?: Screen['props']): Screen => ({
  name,
  path: '/settings/' + path,
  component,
  props,
  history: false,
})

const profile = () => import('./privacy/profile')

export default definePackage({
  name: 'setting',
  screens: [
    { name: 'settingHome', path: '/settings', component: () => import('./settings.vue') },
    form('settingEmail', 'general-email', () => import('./account/email')),
    form('settingLocale', 'general-locale', () => import('./account/locale')),
    form('ste', 'general-timezone', () => import('./account/timezone')),
    form('settingPrivacyView', 'privacy-view', profile, { kind: 'view' }),
    form('settingPrivacyComment', 'privacy-comment', profile, { kind: 'comment' }),
    {
      name: 'settingPrivacyBlock',
      path: '/settings/privacy-block',
      component: () => import('./privacy/blocked-members.vue'),
    },
    form('settingPrivacyActivity', 'privacy-activity', () => import('./privacy/activity')),
    form('settingPrivacyBrowse', 'privacy-browse', () => import('./privacy/search')),
    { name: 'settingNetwork', path: '/settings/networks', component: () => import('./network/networks.vue') },
    form('settingNotificationEmail', 'notification-email', () => import('./notification')),
    form('settingPassword', 'password', () => import('./account/password')),
    { name: 'DeleteAcount', path: '/settings/delete-account', component: () => import('./delete-account.vue') },
  ],
})
