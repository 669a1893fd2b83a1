/** A list of listeners: `add` answers the function that takes the listener off again. */
export function createEvent<T = void>() {
  const listeners = new Set<(value: T) => void>()
  return {
    add(listener: (value: T) => void): () => void {
      listeners.add(listener)
      return () => listeners.delete(listener)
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
