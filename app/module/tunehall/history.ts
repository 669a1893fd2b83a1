import { timeOutline } from 'ionicons/icons'
import { ListController } from '@/global/base/list/list-controller'
import { Loader } from '@/global/base/load/loader'
import { itemDeleted, keepItemsInSync } from '@/global/base/item/item-events'
import { Model } from '@/global/base/item/model'
import type { Query } from '@/global/base/list/paging'
import { type Id, isSameItem, readInteger } from '@/global/request/values'
import { onDestroyed } from '@/global/visit/while-open'
import { TuneActions } from './tune-actions'
import { type Kind, kinds, type Tune } from './tune'

/** Albums and playlists by their `sModelType`. Everything else in the history is a song. */
const kindsByType: Record<string, Kind> = { vtmusic_album: 'album', vtmusic_playlist: 'playlist' }

/** An entry in the member's listening history. Each time that they play an album, song or playlist adds one. */
class HeardTune extends Model {
  override idAttribute = 'history_id'

  declare history_id?: Id
  declare tune: Tune
}

export class ListeningHistory extends ListController<HeardTune> {
  /** The number of all entries, also of those that haven't been loaded. */
  total?: number
  private readonly counter: Loader

  constructor(query: Query) {
    super({
      apiService: 'vtmusic/fetch_history',
      itemModel: HeardTune,
      query,
      noMoreText: 'No more music',
      emptyText: 'No music found',
      icon: timeOutline,
      // A cached response would lack what has just been played.
      cache: false,
    })
    this.counter = new Loader('vtmusic/totalhistory', undefined, {
      cache: false,
      replyNeeds: 'any field',
      onReply: ({ sTotal }) => (this.total = readInteger(sTotal)),
    })
    // A like in one row shows in all rows with the same song.
    keepItemsInSync(() => this.items.map(({ tune }) => tune))
    onDestroyed(itemDeleted.add(this.removeEntriesOf))
  }

  /** Removes the entries of a deleted album, song or playlist. A list does this by itself only if its rows are the items. */
  private removeEntriesOf(deleted: Model): void {
    const entries = this.items.filter(({ tune }) => isSameItem(tune, deleted))
    for (const entry of entries) this.remove(entry.getId())
  }

  protected override makeRecord(row: Record<string, any>): HeardTune {
    const { model } = kinds[kindsByType[row.sModelType] ?? 'song']
    return HeardTune.from({ history_id: row.history_id, tune: model.from(row) })
  }

  override async refresh(): Promise<void> {
    await Promise.all([super.refresh(), this.counter.refresh()])
  }

  override remove(id: Id): boolean {
    const isGone = super.remove(id)
    if (isGone && this.total) this.total--
    return isGone
  }

  openEntryMenu(entry: HeardTune): Promise<void> {
    const vm = new TuneActions(entry.tune)
    return vm.openMenu([...vm.getActions(), { text: 'Remove History', run: () => this.deleteEntry(entry) }])
  }

  private async deleteEntry(entry: HeardTune): Promise<void> {
    const iHistoryId = entry.getId()
    const ask = 'Are you sure you want to remove this history?'
    const reply = await this.send('vtmusic/removehistory', { iHistoryId }, { record: entry, ask, toast: false })
    if (reply) this.remove(iHistoryId)
  }
}
