import { effectScope } from 'vue'
import { beforeEach, expect, it } from 'vitest'
import type { Fault } from '../../../../site/site.ts'
import { mockSite, restart } from '../../../../site/testing'

const loadApp = () =>
  restart(async () => ({
    ...(await import('./ritual-frame')),
    ...(await import('./road-map')),
  }))
let app: Awaited<ReturnType<typeof loadApp>>
beforeEach(async () => {
  localStorage.clear()
  app = await loadApp()
})

it('shows the new text of an entry even if the entries were reloaded while the member was writing it', async () => {
  mockSite()
  const vm = new app.RitualController(app.roadMap)
  await expect.poll(() => vm.loader.isReady).toBe(true)
  const [entry] = vm.entries
  await vm.loader.refresh()
  await vm.saveEntryText(entry!, 'A loud flat')
  expect(vm.entries[0]!.getText()).toBe('A loud flat')
})

it('lets the member decide about an entry that was changed on another device while they were writing', async () => {
  const site = mockSite()
  const { alert } = app.mockDialogs()
  const [phone, tablet] = [new app.RitualController(app.roadMap), new app.RitualController(app.roadMap)]
  await expect.poll(() => phone.loader.isReady && tablet.loader.isReady).toBe(true)
  await phone.saveEntryText(phone.entries[0]!, 'A loud flat')
  const save = () => tablet.saveEntryText(tablet.entries[0]!, 'A quiet flat')
  expect(await save()).toBeUndefined()
  expect(alert).toHaveBeenCalledWith(expect.stringContaining('changed elsewhere'))
  expect(await save()).toBeTruthy()
  expect(site.asked('goal/saveRoadmap').map(({ sDescription }) => sDescription)).toEqual([
    'A loud flat',
    'A quiet flat',
  ])
})

it('finds no conflict with its own text if the response to that was lost', async () => {
  const site = mockSite()
  app.mockDialogs()
  const vm = new app.RitualController(app.roadMap)
  await expect.poll(() => vm.loader.isReady).toBe(true)
  const entry = vm.entries[0]!
  const textBefore = entry.getText()
  site.next('goal/saveRoadmap', { change: () => undefined })
  expect(await vm.saveEntryText(entry, 'A loud', textBefore)).toBeUndefined()
  expect(await vm.saveEntryText(entry, 'A loud flat', textBefore)).toBeTruthy()
})

it('shows a new entry only once, even if the server lists it before the response to saving it', async () => {
  const site = mockSite()
  const vm = new app.RitualController(app.roadMap)
  await expect.poll(() => vm.loader.isReady).toBe(true)
  const [group] = vm.groups
  const getTexts = () => vm.getEntries(group!).map(entry => entry.getText())
  const before = getTexts()
  vm.useDraft(group!).entered.text = 'A quiet flat'
  site.next('goal/saveRoadmap', { reply: { data: { personalroadmap_id: 900 } } })
  vm.submitInput(group!)
  const listed = { personalroadmap_id: '900', type: 'meditation', description: 'A quiet flat' }
  vm['showEntries']([listed, ...(vm.loader.reply as object[])])
  expect(getTexts()).toEqual(['A quiet flat', ...before])
  await expect.poll(() => vm.sending.size).toBe(0)
  expect(getTexts()).toEqual(['A quiet flat', ...before])
})

it.each<[string, Fault, string]>([
  ['puts a refused text back into its input', 'refuse', 'A quiet flat'],
  ['treats a text as saved even if the response lacks it', { change: () => true }, ''],
])('%s after the member has left the road map', async (_what, answer, text) => {
  const site = mockSite()
  app.mockDialogs()
  const scope = effectScope()
  const vm = scope.run(() => new app.RitualController(app.roadMap))!
  const [group] = vm.groups
  vm.useDraft(group!).entered.text = 'A quiet flat'
  site.next('goal/saveRoadmap', answer)
  vm.submitInput(group!)
  scope.stop()
  await expect.poll(() => vm.sending.size).toBe(0)
  const next = new app.RitualController(app.roadMap)
  expect([next.useDraft(group!).entered.text, next.unfolded.meditation]).toEqual([text, !!text])
  // The entry is listed once, and has its id.
  if (answer !== 'refuse')
    await expect
      .poll(() => next.entries.filter(entry => entry.getText() === 'A quiet flat').map(entry => !!entry.getId()))
      .toEqual([true])
})
