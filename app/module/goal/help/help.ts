import type { English } from '@/global/language/language'
/** What a screen is for, behind the question mark in its title bar. */
export interface Help {
  icon: string
  /** Above the title, where that doesn't name the screen. */
  name?: English
  title: English
  text: English
  /** A second paragraph. */
  more?: English
  /** In place of "Got it!". */
  button?: English
}
