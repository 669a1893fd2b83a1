import { createEvent } from '@/global/events'
import type { Model } from './Model'

/** The site has deleted something: it leaves every list, also when the row or the page that asked is gone by then. */
export const itemDeleted = createEvent<Model>()
