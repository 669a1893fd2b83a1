import { App } from '@capacitor/app'
import { forgetPhoto, keepPhoto } from '@/global/device/taken-photo'
import { loadAllPackages } from '@/global/screens'
import { sessionEnds } from '@/global/session/session'
import { $viewer } from '@/global/session/viewer'
import { router } from './router'

/**
 * "aimwell://app/goal/7" in an e-mail or on a web page opens that screen on a phone. Anybody may have written it, as
 * with the links in members' texts, so it can only do what those can.
 */
const OWN_LINK = /^aimwell:\/*(?:#\/)?(app\/.+)/i

// The phone also hands over the link that has started the app.
void App.addListener('appUrlOpen', ({ url }) => void openLink(url))

const openLink = (url: string) => open(OWN_LINK.exec(url)?.[1])

// The member goes on where they were taking a photo when the phone ended the app.
void App.addListener('appRestoredResult', result => void open(keepPhoto(result)?.replace(/^#\//, '')))
sessionEnds.add(forgetPhoto)

async function open(path?: string): Promise<void> {
  if (!path) return
  // From there the way back leads to the screen that the app has started with.
  await Promise.all([router.isReady(), loadAllPackages()])
  if (!$viewer.isKnown() && !router.resolve('/' + path).meta.signedOut) return
  void router.push('/' + path)
}
