let clock = 0
let last = 0
const actions = new Set<number>()

/** Numbers what happens: all that matters is what came first. */
export const tick = (): number => ++clock

/** Follows something that the member changes, from its sending to its answer. */
export function trackChange<T>(change: Promise<T>): Promise<T> {
  const sent = (last = tick())
  actions.add(sent)
  return change.finally(() => {
    last = tick()
    // A row whose answer is there still takes a moment to leave its list.
    setTimeout(() => actions.delete(sent), 1000)
  })
}

/** Since when the site's lists may lack what the screen still shows. */
export const changingSince = (): number => Math.min(tick(), ...actions)

export const hasChangedSince = (time: number): boolean => last > time
