/**
 * Creates an event. `add` adds a listener and returns the function that removes it. `once` adds one that is removed
 * after its first call.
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
        // An error in one listener must not stop the others.
        try {
          listener(value)
        } catch (error) {
          console.error(error)
        }
      }
    },
  }
}
