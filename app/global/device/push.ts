import { Capacitor } from '@capacitor/core'
import { PushNotifications } from '@capacitor/push-notifications'
import { createEvent } from '@/global/events'
import { t } from '@/global/language/language'
import { storage } from './storage'

/** What a push carries: `sType` names the screen, the other fields its ids. */
export type Push = Record<string, any>

interface Listeners {
  /** The phone has given the device its address for pushes. */
  registered: (device: { sDeviceId: string; sPlatform: string }) => void
  /** Opened from the phone's list, also when that starts the app. */
  tapped: (push: Push) => void
}

/** Every push that the app learns of: one that has just come, and one that was tapped, before it opens anything. */
export const newNotification = createEvent<Push>()

const SILENT = 'disableNotificationSound'
// Messages without a channel of their own go to the one that the Android project names as their default: this one. As
// long as it doesn't exist they take the system's, which sounds.
const channel = { id: 'silent', importance: 2 } as const

const hasPushes = () => Capacitor.isPluginAvailable('PushNotifications')
const isAndroid = () => Capacitor.getPlatform() === 'android'
const warn = (error: unknown) => console.warn('Pushes', error)

function getPlatform(): string {
  if (isAndroid()) return 'android'
  // An iPad calls itself a Macintosh.
  return /iPhone|iPod/.test(navigator.userAgent) ? 'ios' : 'ipad'
}

/** Must run before anything else here: a tap that started the app is handed to the first who listens. */
export function listenToPushes({ registered, tapped }: Listeners): void {
  if (!hasPushes()) return
  void PushNotifications.addListener('registration', ({ value }) => {
    if (value) registered({ sDeviceId: value, sPlatform: getPlatform() })
  })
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
  if (hasPushes()) await PushNotifications.unregister().catch(warn)
}

export const isSilenced = (): boolean => parseInt(storage.get(SILENT) ?? '') === 1

/** Android only: iPhones have a switch of their own for it. */
export const canSilence = (): boolean => hasPushes() && isAndroid()

export async function silencePushes(isSilent: boolean): Promise<void> {
  if (!canSilence()) return
  storage.set(SILENT, isSilent ? '1' : '0')
  const change = isSilent
    ? PushNotifications.createChannel({ ...channel, name: t('Silent notifications') })
    : PushNotifications.deleteChannel({ id: channel.id })
  await change.catch(warn)
}
