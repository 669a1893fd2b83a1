import { watch } from 'vue'
import { Capacitor } from '@capacitor/core'
import { PushNotifications } from '@capacitor/push-notifications'
import { t } from '@/global/language/language'
import { newPush, type Push } from './new-push'
import { device } from './state'
import { storage } from './storage'

interface PushDevice {
  sDeviceId: string
  sPlatform: string
}

interface Listeners {
  /** Asks the site to send pushes to this device. Returns false if the request has failed, or if nobody is signed in. */
  registered: (device: PushDevice) => Promise<boolean>
  /** The member has tapped a push, which may have started the app. */
  tapped: (push: Push) => void
}

const SILENT = 'disableNotificationSound'
// Android's manifest names this channel as the default for pushes. While it doesn't exist, Android uses a channel of
// its own, which makes a sound. So creating this one silences pushes, and deleting it turns the sound on again.
const silentChannel = { id: 'silent', importance: 2 } as const

const supportsPushes = () => Capacitor.isPluginAvailable('PushNotifications')
const isAndroid = () => Capacitor.getPlatform() === 'android'
const warn = (error: unknown) => console.warn('Pushes', error)

/** Removes the pushes that the phone still shows. */
const removeShownPushes = () => PushNotifications.removeAllDeliveredNotifications().catch(warn)
/** On an iPhone, removes the number on the app's icon. The plug-in can only do that by removing the pushes, too. */
function clearBadge() {
  if (!isAndroid()) void removeShownPushes()
}

function getPushPlatform(): string {
  if (isAndroid()) return 'android'
  // The user agent of an iPad says "Macintosh".
  return /iPhone|iPod/.test(navigator.userAgent) ? 'ios' : 'ipad'
}

/**
 * Must be called before `registerPushes`, because an iPhone reports its registration only to listeners that are there
 * already.
 */
export function listenToPushes({ registered, tapped }: Listeners): void {
  if (!supportsPushes()) return
  /** The registration that the site doesn't know yet. */
  let unsentDevice: PushDevice | undefined
  const tellSite = async () => {
    if (unsentDevice && (await registered(unsentDevice))) unsentDevice = undefined
  }
  void PushNotifications.addListener('registration', ({ value }) => {
    unsentDevice = value ? { sDeviceId: value, sPlatform: getPushPlatform() } : undefined
    void tellSite()
    // The plug-in refuses this before the registration.
    clearBadge()
  })
  watch(
    () => device.isInBackground,
    isInBackground => {
      if (isInBackground) return
      clearBadge()
      // The first request may have been lost, and then no reminder would arrive until the next start of the app.
      void tellSite()
    },
  )
  void PushNotifications.addListener('registrationError', ({ error }) => warn(error))
  void PushNotifications.addListener('pushNotificationReceived', ({ data }) => newPush.emit(data ?? {}))
  void PushNotifications.addListener('pushNotificationActionPerformed', ({ notification: { data = {} } }) => {
    newPush.emit(data)
    tapped(data)
  })
  // Creates the silent channel if it's missing.
  if (arePushesSilenced()) void setPushesSilent(true)
}

/** The first time, the phone asks the member for permission. */
export async function registerPushes(): Promise<void> {
  if (!supportsPushes()) return
  try {
    await PushNotifications.requestPermissions()
    await PushNotifications.register()
  } catch (error) {
    warn(error)
  }
}

export async function unregisterPushes(): Promise<void> {
  if (!supportsPushes()) return
  // The next member on this phone must not read these pushes.
  void removeShownPushes()
  await PushNotifications.unregister().catch(warn)
}

export const arePushesSilenced = (): boolean => storage.get(SILENT) === '1'

/**
 * Whether the app can silence pushes. Only Android allows that: on an iPhone, members do it in the system's settings.
 */
export const canSilencePushes = (): boolean => supportsPushes() && isAndroid()

/** Turns the sound of pushes off or on, if `canSilencePushes`. Otherwise this does nothing. */
export async function setPushesSilent(isSilent: boolean): Promise<void> {
  if (!canSilencePushes()) return
  storage.set(SILENT, isSilent ? '1' : '0')
  // Android puts all pushes in the silent channel while that exists, and otherwise in one with a sound.
  const change = isSilent
    ? PushNotifications.createChannel({ ...silentChannel, name: t('Silent notifications') })
    : PushNotifications.deleteChannel({ id: silentChannel.id })
  await change.catch(warn)
}
