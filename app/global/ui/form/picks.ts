const picks = new Set<Promise<unknown>>()

/** For what the member has picked and isn't in its field yet: large photos take a moment. A save waits for it. */
export function addPick(pick: Promise<unknown>): void {
  picks.add(pick)
  void pick.finally(() => picks.delete(pick))
}

export const isPicking = (): boolean => picks.size > 0

export async function endPicks(): Promise<void> {
  while (isPicking()) await Promise.allSettled(picks)
}
