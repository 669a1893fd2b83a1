import { createApp } from 'vue'
import { IonicVue } from '@ionic/vue'
import '@/global/ui/theme.css'
import { startBackKey } from '@/global/device/back-key'
import { hideSplash, startDevice } from '@/global/device/state'
import { dropStrayTaps } from '@/global/device/stray-taps'
import { startLanguage } from '@/global/language/language'
import { addPackage, getStartPath, router } from '@/global/navigation/router'
import { resumeSession } from '@/global/session/session'
import { startNextKey } from '@/global/ui/form/next-field'
import AppShell from '@/module/core/app-shell.vue'
import packages from '@/module/packages'

async function start() {
  await startLanguage()
  packages.forEach(addPackage)
  startDevice()
  startBackKey()
  startNextKey()
  dropStrayTaps()
  resumeSession()
  router.options.history.replace(getStartPath(location.hash))
  createApp(AppShell).use(IonicVue, { mode: 'md', hardwareBackButton: true }).use(router).mount('#app')
  hideSplash()
}

// A frame in somebody's text can lead itself here, and would sign the reader out.
if (window.top === window) start().catch(error => console.error(error))
