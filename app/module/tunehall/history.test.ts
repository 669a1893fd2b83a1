import { expect, it } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import { itemDeleted } from '@/global/base/item/item-events'
import { ListeningHistory } from './history'
import { TuneActions } from './tune-actions'

it.each([
  ['counts down', undefined, 11],
  ['has no count where the site gave none', 'lose', undefined],
] as const)('%s as entries go', async (_what, fault, total) => {
  const site = mockSite()
  mockDialogs()
  if (fault) site.next('vtmusic/totalhistory', fault)
  const history = new ListeningHistory(() => ({ sType: 'all', iPage: 1, iLimit: 10 }))
  await history.loadMore()
  await expect.poll(() => history['counter'].isProcessing).toBe(false)
  history.remove(history.items[0]!.getId())
  expect(history.total).toBe(total)
})

it('shows a like in every row that has the same song', async () => {
  mockSite()
  mockDialogs()
  const history = new ListeningHistory({ sType: 'all', iLimit: 10 })
  await history.loadMore()
  const tunes = history.items.map(({ tune }) => tune).filter(tune => tune.cacheKey() === 'vtmusic_song1')
  await new TuneActions(tunes[0]!).toggleLike()
  expect(tunes.map(tune => tune.isLiked())).toEqual([true, true])
})

it('removes all entries of a deleted song', async () => {
  mockSite()
  const history = new ListeningHistory({ sType: 'all', iLimit: 10 })
  await history.loadMore()
  await expect.poll(() => history.total).toBe(12)
  const isSong = ({ tune }: (typeof history.items)[number]) => tune.cacheKey() === 'vtmusic_song1'
  itemDeleted.emit(history.items.find(isSong)!.tune)
  expect([history.items.some(isSong), history.total]).toEqual([false, 10])
})
