import type { Component } from 'vue'
import type { English } from '@/global/language/language'
import { gather } from '@/global/screens'

/** What a package adds to the profiles of members. */
export interface ProfileParts {
  tabs?: ProfileTab[]
  /** The box for a new post above the activity on the member's own profile. It gets that `feed`, and `iUserId`. */
  box?: Component
}

export interface ProfileTab {
  id: string
  label: English
  /** The content of the tab. It gets `iUserId`, and may expose `refresh`. */
  component: Component
  /**
   * The first of it, for the overview of a mentor. It gets `iUserId`, tells by its `v-model` whether there is any, and
   * shows nothing until it knows. Its `viewAll` leads to the tab.
   */
  preview?: Component
  /** Only mentors have it, and only once the preview has found some. */
  isMentors?: true
}

declare module '@/global/screens' {
  interface Package {
    /** The file with what the package adds to profiles. It loads with the first one. */
    profile?: () => Promise<{ default: ProfileParts }>
  }
}

export const getParts = gather(
  ({ profile }) => profile,
  files => ({
    tabs: files.flatMap(({ tabs = [] }) => tabs),
    box: files.findLast(({ box }) => box)?.box,
  }),
)
