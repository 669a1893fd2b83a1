import type { Page } from 'playwright-core'

declare global {
  interface Window {
    /** The app's listeners for the phone's events, by the names of the events. */
    phone: Record<string, (event: object) => void>
    /** The names of the phone's functions that the app has called, oldest first, also before it has started again. */
    phoneCalls: string[]
  }
}

/**
 * Replaces the native side of Capacitor's plug-ins for push notifications, links, the keyboard and the camera by mocks,
 * as if the app ran on an Android phone. Pass this function to `page.addInitScript`, so that it runs in the page before
 * the app.
 *
 * `pendingEvents` has events that happened before the app started to listen, by their names. An example is the tap on a
 * notification that has started the app.
 */
export function mockPhonePlugins(pendingEvents: Record<string, object> = {}) {
  const listeners: Window['phone'] = {}
  const calls: string[] = JSON.parse(sessionStorage.getItem('phoneCalls') ?? '[]')
  const plugins = {
    App: ['addListener', 'exitApp', 'minimizeApp'],
    Camera: ['getPhoto'],
    Keyboard: ['addListener'],
    PushNotifications: [
      'addListener',
      'requestPermissions',
      'register',
      'unregister',
      'removeAllDeliveredNotifications',
      'createChannel',
      'deleteChannel',
    ],
  }
  Object.assign(window, {
    phone: listeners,
    phoneCalls: calls,
    CapacitorCustomPlatform: { name: 'android', plugins: {} },
    Capacitor: {
      PluginHeaders: Object.entries(plugins).map(([name, methods]) => ({
        name,
        methods: methods.map(name => ({ name, rtype: name === 'addListener' ? 'callback' : 'promise' })),
      })),
      async nativeCallback(_plugin: string, _method: string, { eventName }: any, listener: (event: object) => void) {
        listeners[eventName] = listener
        if (pendingEvents[eventName]) listener(pendingEvents[eventName])
      },
      async nativePromise(_plugin: string, method: string) {
        calls.push(method)
        sessionStorage.setItem('phoneCalls', JSON.stringify(calls))
        // Never resolves, as if the phone ended the app while its camera is open.
        if (method === 'getPhoto') return new Promise(() => {})
        if (method === 'register') listeners.registration!({ value: 'device-1' })
      },
    },
  })
}

/** Opens another app for a moment. */
export async function leaveAndReturn(page: Page) {
  for (const isHidden of [true, false])
    await page.evaluate(isHidden => {
      Object.defineProperty(document, 'hidden', { value: isHidden, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }, isHidden)
}
