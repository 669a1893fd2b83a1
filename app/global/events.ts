/** A list of listeners: `add` answers the function that takes the listener off again, `once` does so by itself. */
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
        // One that fails must not keep the others from letting go of a member's data.
        try {
          listener(value)
        } catch (error) {
          console.error(error)
        }
      }
    },
  }
}
