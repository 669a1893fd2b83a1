import type { English } from '@/global/language/language'

/** The help text of a screen. It opens with the question mark in the title bar. */
export interface Help {
  icon: string
  /** The name of the screen. Shown above the title if the title doesn't contain it. */
  name?: English
  title: English
  text: English
  /** A second paragraph. */
  more?: English
  /** The text of the button, if not "Got it!". */
  button?: English
}
