import { createCleaner } from './clean'
import { prepareFrame } from './frames'

/**
 * Markup for a box in which a member edits it: nothing harmful is drawn, and emoticons and links stay as they came, so that
 * saving changes only what the member did.
 */
export const cleanForEditing = createCleaner(
  { IFRAME: frame => prepareFrame(frame) },
  'data-style external-url href-dir ng-click ng-url target',
)
