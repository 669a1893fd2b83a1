import type { Component } from 'vue'
import type { English } from '@/global/language/language'
import { gather } from '@/global/screens'

/** What a package adds to the profiles of members. */
export interface ProfileParts {
  tabs?: ProfileTab[]
  /** The box for a new post, in the tab "Activity" of the member's own profile. It gets that tab's `feed`, and `iUserId`. */
  box?: Component
}

export interface ProfileTab {
  id: string
  label: English
  /** The content of the tab. It gets `iUserId`, and may expose `refresh`. */
  component: Component
  /**
   * A `Preview` of the tab, for the overview of a mentor's profile. It gets `iUserId`. Its `v-model` becomes true once it
   * has something to show, and its event `viewAll` opens the tab.
   */
  preview?: Component
  /** Only profiles of mentors have this tab, and only if its preview has something to show. */
  isMentors?: true
}

declare module '@/global/screens' {
  interface Package {
    /** The file with what the package adds to profiles. It loads when the first profile is opened. */
    profile?: () => Promise<{ default: ProfileParts }>
  }
}

/** Returns undefined until the packages' files have loaded. The first call begins to load them. */
export const getProfileParts = gather(
  ({ profile }) => profile,
  files => ({
    tabs: files.flatMap(({ tabs = [] }) => tabs),
    box: files.findLast(({ box }) => box)?.box,
  }),
)
