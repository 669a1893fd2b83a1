import { watch } from 'vue'
import { Capacitor } from '@capacitor/core'
import { PushNotifications } from '@capacitor/push-notifications'
import { createEvent } from '@/global/events'
import { t } from '@/global/language/language'
import { device } from './state'
import { storage } from './storage'

/** The data of a push: `sType` names the screen, and the other fields hold its ids. */
export type Push = Record<string, any>

interface Listeners {
  /** The phone has answered the address to which pushes are sent. */
  registered: (device: { sDeviceId: string; sPlatform: string }) => void
  /** The member has tapped a push, which may have started the app. */
  tapped: (push: Push) => void
}

/** A push has come while the app was open, or the member has tapped one. */
export const newNotification = createEvent<Push>()

const SILENT = 'disableNotificationSound'
// The Android project names this channel as the default for pushes. While it doesn't exist, they go to the system's own
// channel, which makes a sound. So creating this one silences them, and deleting it turns the sound on again.
const channel = { id: 'silent', importance: 2 } as const

const hasPushes = () => Capacitor.isPluginAvailable('PushNotifications')
const isAndroid = () => Capacitor.getPlatform() === 'android'
const warn = (error: unknown) => console.warn('Pushes', error)

/** Takes away those that the phone still shows. */
const clearPushes = () => PushNotifications.removeAllDeliveredNotifications().catch(warn)
/** On an iPhone, the number on the app's icon goes only with them. */
const clearNumber = () => void (isAndroid() || clearPushes())

function getPlatform(): string {
  if (isAndroid()) return 'android'
  // An iPad calls itself a Macintosh.
  return /iPhone|iPod/.test(navigator.userAgent) ? 'ios' : 'ipad'
}

/** Must run before anything else here: only the first listener learns of a tap that has started the app. */
export function listenToPushes({ registered, tapped }: Listeners): void {
  if (!hasPushes()) return
  void PushNotifications.addListener('registration', ({ value }) => {
    if (value) registered({ sDeviceId: value, sPlatform: getPlatform() })
    // Not sooner: until then the plug-in refuses it.
    clearNumber()
  })
  watch(
    () => device.isInBackground,
    isInBackground => isInBackground || clearNumber(),
  )
  void PushNotifications.addListener('registrationError', ({ error }) => warn(error))
  void PushNotifications.addListener('pushNotificationReceived', ({ data }) => newNotification.emit(data ?? {}))
  void PushNotifications.addListener('pushNotificationActionPerformed', ({ notification: { data = {} } }) => {
    newNotification.emit(data)
    tapped(data)
  })
  if (isSilenced()) void silencePushes(true)
}

export async function registerPushes(): Promise<void> {
  if (!hasPushes()) return
  try {
    await PushNotifications.requestPermissions()
    await PushNotifications.register()
  } catch (error) {
    warn(error)
  }
}

export async function unregisterPushes(): Promise<void> {
  if (!hasPushes()) return
  // The next member on this phone must not read them.
  void clearPushes()
  await PushNotifications.unregister().catch(warn)
}

export const isSilenced = (): boolean => parseInt(storage.get(SILENT) ?? '') === 1

/** Only on Android. On an iPhone the member does it in the system's settings. */
export const canSilence = (): boolean => hasPushes() && isAndroid()

export async function silencePushes(isSilent: boolean): Promise<void> {
  if (!canSilence()) return
  storage.set(SILENT, isSilent ? '1' : '0')
  const change = isSilent
    ? PushNotifications.createChannel({ ...channel, name: t('Silent notifications') })
    : PushNotifications.deleteChannel({ id: channel.id })
  await change.catch(warn)
}
