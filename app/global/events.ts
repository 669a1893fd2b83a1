/**
 * Something that others can listen to. `add` answers the function that ends the listening. `once` ends after the first
 * time.
 */
export function createEvent<T = void>() {
  const listeners = new Set<(value: T) => void>()
  const add = (listener: (value: T) => void) => {
    listeners.add(listener)
    return () => void listeners.delete(listener)
  }
  return {
    add,
    once(listener: (value: T) => void): void {
      const stop = add(value => {
        stop()
        listener(value)
      })
    },
    emit(value: T): void {
      for (const listener of [...listeners]) {
        // If one listener fails, the others must run all the same: at a sign-out each one lets go of some of the
        // member's data.
        try {
          listener(value)
        } catch (error) {
          console.error(error)
        }
      }
    },
  }
}
