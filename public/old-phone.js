/*
 * Runs before the app, and in any browser: where the app itself can't even be read, this says so. Nothing else would
 * take the splash screen away.
 */
if (!('inert' in document.body)) {
  document.body.style.cssText = 'padding: 30vh 32px 0; font: 17px/1.5 sans-serif; text-align: center'
  document.body.textContent =
    'This phone is too old for Aimwell, or has to be updated: to iOS 15.5, or to version 105 of "Android System WebView", which the Play Store has.'
  if (window.Capacitor && window.Capacitor.nativePromise) window.Capacitor.nativePromise('SplashScreen', 'hide')
}
