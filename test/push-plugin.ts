declare global {
  interface Window {
    /** The app's listeners, by their names. */
    push: Record<string, (event: object) => void>
    /** What the app has asked of the plug-in, oldest first. */
    pushCalls: string[]
  }
}

/**
 * Stands in for an Android phone's half of the push plug-in, with a tap that may wait for the app to start. It runs in
 * the page, before the app does.
 */
export function addPushPlugin(tapped?: object) {
  const listeners: Window['push'] = {}
  const calls: string[] = []
  const methods = ['addListener', 'requestPermissions', 'register', 'unregister', 'createChannel', 'deleteChannel']
  Object.assign(window, {
    push: listeners,
    pushCalls: calls,
    CapacitorCustomPlatform: { name: 'android', plugins: {} },
    Capacitor: {
      PluginHeaders: [
        {
          name: 'PushNotifications',
          methods: methods.map(name => ({ name, rtype: name === 'addListener' ? 'callback' : 'promise' })),
        },
      ],
      async nativeCallback(_plugin: string, _method: string, { eventName }: any, listener: (event: object) => void) {
        listeners[eventName] = listener
        if (tapped && eventName === 'pushNotificationActionPerformed') listener({ notification: { data: tapped } })
      },
      async nativePromise(_plugin: string, method: string) {
        calls.push(method)
        if (method === 'register') listeners.registration!({ value: 'device-1' })
      },
    },
  })
}
