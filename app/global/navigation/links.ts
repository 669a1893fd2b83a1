import { App } from '@capacitor/app'
import { recoverPhoto } from '@/global/device/taken-photo'
import { loadAllPackages } from '@/global/screens'
import { $viewer } from '@/global/session/viewer'
import { goTo, router } from './router'

/**
 * A link such as "aimwell://app/goal/7" in an e-mail or on a web page opens that screen on a phone. Anybody may have
 * written it, so it can do no more than a link in a member's text.
 */
const OWN_LINK = /^aimwell:\/*(?:#\/)?(app\/.+)/i

// This event also comes for the link that has started the app.
void App.addListener('appUrlOpen', ({ url }) => void openAppLink(url))

const openAppLink = (url: string) => openScreen(OWN_LINK.exec(url)?.[1])

// If Android has ended the app while its camera was open, this returns to the screen where the member was taking the
// photo.
void App.addListener('appRestoredResult', result => void openScreen(recoverPhoto(result)?.address.replace('#/', '')))

async function openScreen(path?: string): Promise<void> {
  if (!path) return
  // Only after the first screen has opened, so that going back leads there.
  await Promise.all([router.isReady(), loadAllPackages()])
  if (!$viewer.isKnown() && !router.resolve('/' + path).meta.signedOut) return
  goTo('/' + path)
}
