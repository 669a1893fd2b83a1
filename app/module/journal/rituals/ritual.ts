import type { Component } from 'vue'
import type { Id } from '@/global/request/values'
import type { English, Sentence } from '@/global/language/language'
import type { Help } from '@/module/goal/help/help'

/** A part of a ritual: a question, an input for an answer, and the answers so far. */
export interface RitualGroup {
  id?: Id
  /** A title that comes from the site is `['%s', title]`, so that it isn't translated. */
  title: Sentence
  icon?: string
  /** Instructions, shown above the input. */
  guidance?: English
  /** The name of the group's input. If the ritual `sendsAllInputs`, it's also the name of its text in the request. */
  inputName: string
  /** The error message for an empty text. */
  empty?: English
  /** Shown below the entries. */
  link?: { text: English; address: string }
  /** Shown instead of the input and the entries. */
  content?: Component
}

/**
 * A ritual is a screen on which the member writes short texts every week, sorted into groups: the "Road Map" or the
 * "Check Point".
 */
export interface Ritual {
  title: English
  help: Help
  /** Missing if the site defines the groups. Then `requests.loadGroups` returns them. */
  groups?: RitualGroup[]
  requests: { loadGroups?: string; load: string; save: string; remove: string }
  /** The site's names for an entry's id and for the id of its group. They differ from ritual to ritual. */
  fields: {
    id: string
    groupId: string
    /** The name of `groupId` in the request that saves an entry. */
    sentGroupId: string
  }
  /** Saving an entry also sends the texts of the other inputs. */
  sendsAllInputs?: boolean
  /** Leaving an input sends its text. */
  savesOnLeaving?: boolean
}
