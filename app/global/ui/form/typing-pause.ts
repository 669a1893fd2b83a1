import { watch } from 'vue'

const PAUSE = 200

/**
 * Calls `search` with the text as soon as the member pauses typing, but without the space that keyboards add to a word. With
 * a search after each letter, the letters would appear late above a long list, and a slow connection would be busy with the
 * first letters of a name.
 */
export function onTypingPause(getText: () => string, search: (text: string) => void): void {
  watch(
    () => getText().trim(),
    (text, _, onCleanup) => {
      const timer = setTimeout(search, PAUSE, text)
      onCleanup(() => clearTimeout(timer))
    },
  )
}
