/** What a screen is for, behind the question mark in its title bar. */
export interface Help {
  icon: string
  /** Above the title, where that doesn't name the screen. */
  name?: string
  title: string
  text: string
  /** A second paragraph. */
  more?: string
  /** In place of "Got it!". */
  button?: string
}
