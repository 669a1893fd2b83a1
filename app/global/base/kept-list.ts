import dayjs from 'dayjs'
import { useKept } from '@/global/navigation/kept'
import { isOutdated } from '@/global/request/changes'
import type { ListSettings } from './list-settings'
import type { Query } from './paging'

/** Older rows are read again, as they are after a change and on another day. */
const LONGEST = 600_000

interface Entry {
  state: object
  searched: Query
  upTo: number
  until: number
}

/** What a list leaves for the way back to its screen. Rows that the member may have changed since aren't shown again. */
export class KeptList {
  private readonly kept = useKept()
  private name?: string

  constructor(private readonly settings: ListSettings<any>) {}

  /** `query` is what the list begins with: that tells it from the screen's other lists. */
  find(query: Query): { searched: Query; state?: object } | undefined {
    const { apiService, direction, stays, cache } = this.settings
    // A conversation begins at its end.
    if (!apiService || direction) return
    // An id that came from the address is a number once its item has loaded.
    this.name = apiService + JSON.stringify(query, (_, value) => (typeof value === 'number' ? String(value) : value))
    const entry: Entry | undefined = this.kept?.get(this.name)
    if (!entry) return
    const isGood = stays || (cache !== false && !isOutdated(entry.upTo) && Date.now() < entry.until)
    return { searched: entry.searched, state: isGood ? entry.state : undefined }
  }

  /** `upTo`: the rows show whatever the member had changed by then. */
  leave(state: object, searched: Query, upTo: number): void {
    const entry: Entry = {
      state,
      searched,
      upTo,
      until: Math.min(Date.now() + LONGEST, dayjs().endOf('day').valueOf()),
    }
    if (this.name) this.kept?.set(this.name, entry)
  }
}
