import type { Controller } from '@/global/base/controller'

const picks = new Set<Promise<unknown>>()

/** For what the member has picked and isn't in its field yet: large photos take a moment. A save waits for it. */
export function addPick(pick: Promise<unknown>): void {
  picks.add(pick)
  void pick.finally(() => picks.delete(pick))
}

export const isPicking = (): boolean => picks.size > 0

/** What a save begins with. False: it waits already, or its screen has closed meanwhile. */
export async function takePicks(screen: Controller): Promise<boolean> {
  if (screen.isProcessing) return false
  screen.isProcessing = true
  while (isPicking()) await Promise.allSettled(picks)
  screen.isProcessing = false
  return !screen.closed
}
