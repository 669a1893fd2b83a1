/* Runs while the app is still loading. It must also run in browsers that are too old for the app. */

// The app's own scripts can't run in such a browser, so the splash screen would stay forever.
if (!('inert' in document.body)) {
  document.body.style.cssText = 'padding: 30vh 32px 0; background: #fff; font: 17px/1.5 sans-serif; text-align: center'
  document.body.textContent =
    'This phone is too old for Aimwell, or has to be updated: to iOS 15.5, or to version 105 of "Android System WebView", which the Play Store has.'
  if (window.Capacitor && window.Capacitor.nativePromise) window.Capacitor.nativePromise('SplashScreen', 'hide')
}

// Without a session the app starts with the sign-up screen. Its files are preloaded here, in parallel with the first script,
// which would request them only later.
if (!localStorage.getItem('token')) {
  for (const href of (document.currentScript.dataset.entry || '').split(' ').filter(Boolean)) {
    const kind = /css$/.test(href) ? { rel: 'preload', as: 'style' } : { rel: 'modulepreload' }
    document.head.append(Object.assign(document.createElement('link'), { href, crossOrigin: '', ...kind }))
  }
}
