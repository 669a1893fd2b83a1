declare global {
  interface Window {
    /** The app's listeners to what the phone tells, by their names. */
    phone: Record<string, (event: object) => void>
    /** What the app has asked of the phone, oldest first. */
    phoneCalls: string[]
  }
}

/**
 * Stands in for an Android phone's half of the plug-ins for pushes, links, the keyboard and the camera. `waiting` holds
 * what has happened before the app listens, and may have started it, by the names of the listeners. It runs in the page,
 * before the app does.
 */
export function actAsPhone(waiting: Record<string, object> = {}) {
  const listeners: Window['phone'] = {}
  const calls: string[] = []
  const plugins = {
    App: ['addListener'],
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
        if (waiting[eventName]) listener(waiting[eventName])
      },
      async nativePromise(_plugin: string, method: string) {
        calls.push(method)
        // The phone ends the app before anybody has taken a photo.
        if (method === 'getPhoto') return new Promise(() => {})
        if (method === 'register') listeners.registration!({ value: 'device-1' })
      },
    },
  })
}
