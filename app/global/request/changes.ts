import { createEvent } from '@/global/events'
import { emptyReplyCache } from './reply-cache'

let clock = 0
let last = 0
let lost = 0
const actions = new Set<number>()
const unanswered = new Set<Promise<unknown>>()

/** Numbers what happens: all that matters is what came first. */
export const tick = (): number => ++clock

/** Follows something that the member changes, from its sending to its answer. */
export function trackChange<T>(change: Promise<T>): Promise<T> {
  const sent = (last = tick())
  actions.add(sent)
  const answer = change.finally(() => {
    last = tick()
    unanswered.delete(answer)
    // A row whose answer is there still takes a moment to leave its list.
    setTimeout(() => actions.delete(sent), 1000)
  })
  unanswered.add(answer)
  return answer
}

/** The site has done something that lists show. With the time of its sending: what was opened since may lack it. */
export const listedChange = createEvent<number>()

/** The site keeps back what the app was still showing: it's gone, or no longer for this member. */
export function noteLoss(): void {
  lost = tick()
  emptyReplyCache()
}

/** Ends once the site has answered all that the member has done so far. */
export const allAnswered = (): Promise<unknown> => Promise.allSettled(unanswered)

/** The same for whoever can't wait for long: an upload may take minutes. */
export const soonAnswered = (): Promise<unknown> =>
  Promise.race([allAnswered(), new Promise(done => setTimeout(done, 3000))])

/** Something that the member has done is still on its way. */
export const isChanging = (): boolean => unanswered.size > 0

/** Since when the site's lists may lack what the screen still shows. */
export const changingSince = (): number => Math.min(tick(), ...actions)

export const hasChangedSince = (time: number): boolean => last > time

/** Whether what was read then may show more than there is, or less. */
export const isOutdated = (time: number): boolean => hasChangedSince(time) || lost > time

/** Whether a reply that was asked for then may be older than something that the member has done. */
export const mayLackChange = (asked: number): boolean => isChanging() || hasChangedSince(asked)
