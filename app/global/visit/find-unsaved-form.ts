import { closedInputs, findRestorableInput } from './restore-entered'

/** Finds a closed form with unsaved content by the start of its `place`, in which a space follows the address. */
const findUnsavedAddress = (start: string) =>
  [...closedInputs]
    .map(({ source }) => source.place)
    .find(place => place.startsWith(start) && findRestorableInput(place))
    ?.split(' ')[0]

/** Whether unsaved content waits for a form at this address. If so, a link should open that and not begin a new one. */
export const hasUnsavedForm = (address: string): boolean => !!findUnsavedAddress(`${address} `)

/** Whether the form at this address has closed while it was being sent, and the site has yet to respond. */
export const isFormPending = (address: string): boolean =>
  [...closedInputs].some(({ source, isOnItsWay }) => source.place.startsWith(`${address} `) && isOnItsWay)

/**
 * Returns the address of a form with unsaved content, below the given one. It's for a screen that leads to several forms,
 * so that the member gets back to the one that they had begun.
 */
export const findUnsavedFormBelow = (address: string): string | undefined => findUnsavedAddress(`${address}/`)
