import type { BaseController } from '../base-controller'

const picks = new Set<Promise<unknown>>()

/**
 * To be called when the member has picked something that takes a moment to arrive in its field, such as a large photo.
 */
export function addPick(pick: Promise<unknown>): void {
  picks.add(pick)
  void pick.finally(() => picks.delete(pick))
}

export const isPicking = (): boolean => picks.size > 0

/**
 * Waits for all of them before a form is saved. Answers false if it must not be: its screen has closed, or another tap
 * waits already.
 */
export async function takePicks(screen: BaseController): Promise<boolean> {
  if (screen.isProcessing) return false
  screen.isProcessing = true
  while (isPicking()) await Promise.allSettled(picks)
  screen.isProcessing = false
  return !screen.closed
}
