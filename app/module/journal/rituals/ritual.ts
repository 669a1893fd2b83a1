import type { Component } from 'vue'
import type { Id } from '@/global/request/values'
import type { English, Sentence } from '@/global/language/language'
import type { Help } from '@/module/goal/help/help'

/** A part of a ritual: what it asks, a box for an answer, and the answers that are there. */
export interface RitualGroup {
  /** The group's id in the records of its entries. */
  id?: Id
  /** Where the site names the group: `['%s', title]`. */
  title: Sentence
  icon?: string
  /** What to do, above the box. */
  guidance?: English
  /** The name of its box. */
  box: string
  /** The message when the box is sent without a text. */
  empty?: English
  /** Below the entries. */
  link?: { text: English; address: string }
  /** Shown instead of the box and the entries. */
  content?: Component
}

/** What sets one ritual apart from another. */
export interface Ritual {
  title: English
  help: Help
  /** The groups, or the request that brings them. */
  groups: RitualGroup[] | string
  requests: { load: string; save: string; remove: string }
  /** An entry's fields for its id and its group, and the request's for the group. */
  fields: { id: string; group: string; sentGroup: string }
  /** Saving an entry also sends the texts of the other boxes. */
  sendsBoxes?: boolean
  /** Leaving a box sends what stands in it. */
  savesOnLeaving?: boolean
}
