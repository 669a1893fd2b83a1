import { expect, it } from 'vitest'
import { useDialogs, useSite } from '../../../site/testing'
import { History } from './history'

it.each([
  ['counts down', undefined, 11],
  ['has no count where the site gave none', 'lose', undefined],
] as const)('%s as entries go', async (_what, fault, total) => {
  const site = useSite()
  useDialogs()
  if (fault) site.next('vtmusic/totalhistory', fault)
  const history = new History(() => ({ sType: 'all', iPage: 1, iLimit: 10 }))
  await history.loadMore()
  await expect.poll(() => history['counter'].isProcessing).toBe(false)
  history.remove(history.items[0]!.getId())
  expect(history.total).toBe(total)
})
