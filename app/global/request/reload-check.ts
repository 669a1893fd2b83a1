import { getCurrentInstance, getCurrentWatcher } from 'vue'

let isAllowed = false

/**
 * Logs an error if a component makes a request directly, while it's set up or in a watcher. Nothing would repeat that
 * request, so the screen would still show the old data when the member comes back.
 */
export function warnInSetup(api: unknown): void {
  if (!isAllowed && (getCurrentInstance() || getCurrentWatcher()))
    console.error(`Load "${api}" with a Loader or a ListController.`)
}

/** Makes a request that `warnInSetup` accepts, because the caller repeats it when that's necessary. */
export function withoutSetupWarning<T>(request: () => T): T {
  isAllowed = true
  try {
    return request()
  } finally {
    isAllowed = false
  }
}
