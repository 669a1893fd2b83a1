import { getCurrentInstance, getCurrentWatcher } from 'vue'

let isCheckOff = false

/**
 * Logs an error if a component makes a request directly, while it's set up or in a watcher. Nothing would repeat that
 * request, so the screen would still show the old data when the member comes back.
 */
export function checkReload(api: unknown): void {
  if (!isCheckOff && (getCurrentInstance() || getCurrentWatcher()))
    console.error(`Load "${api}" with a Loader or a ListController.`)
}

/** Makes a request without `checkReload`, because the caller repeats it when that's necessary. */
export function withoutReloadCheck<T>(request: () => T): T {
  isCheckOff = true
  try {
    return request()
  } finally {
    isCheckOff = false
  }
}
