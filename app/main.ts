import { createApp } from 'vue'
import { IonicVue } from '@ionic/vue'
import '@/global/ui/theme.css'
import { startBackKey } from '@/global/device/back-key'
import { hideSplash, startDevice } from '@/global/device/state'
import { startLanguage } from '@/global/language/language'
import { addPackage, getStartPath, router } from '@/global/navigation/router'
import { resumeSession } from '@/global/session/session'
import core from '@/module/core/main'
import friend from '@/module/friend/main'
import goal from '@/module/goal/main'
import member from '@/module/member/main'
import notification from '@/module/notification/main'
import request from '@/module/request/main'
import user from '@/module/user/main'
import AppShell from '@/module/core/app-shell.vue'

// The order decides between addresses that fit two screens alike.
const packages = [core, user, friend, member, notification, request, goal]

async function start() {
  await startLanguage()
  packages.forEach(addPackage)
  startDevice()
  startBackKey()
  resumeSession()
  router.options.history.replace(getStartPath(location.hash))
  createApp(AppShell).use(IonicVue, { mode: 'md', hardwareBackButton: true }).use(router).mount('#app')
  hideSplash()
}

// A frame in somebody's text can lead itself here, and would sign the reader out.
if (window.top === window) start().catch(error => console.error(error))
