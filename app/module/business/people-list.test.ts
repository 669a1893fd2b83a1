import { createApp, h } from 'vue'
import { expect, it, onTestFinished, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import { Business } from './business'
import { BusinessActions } from './business-actions'
import PeopleList from './people-list.vue'

/** An `IntersectionObserver` to which the end of the list is always in view, so that the list loads. */
class Observer {
  constructor(private readonly tell: (entries: object[]) => void) {}
  observe(target: Element) {
    this.tell([{ target, isIntersecting: true }])
  }
  unobserve() {}
  disconnect() {}
}

it('lists the member after they have joined, also if the first attempt to reload the list fails', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  vi.stubGlobal('IntersectionObserver', Observer)
  const site = mockSite()
  const { alert } = mockDialogs()
  const api = 'vtbusinesspages/fetch_members'
  site.next(api, { reply: [] })
  // The site sends no number of members if there are none.
  const business = Business.from({ iBusinessId: 71 })
  const place = document.createElement('div')
  createApp(() => h(PeopleList, { business })).mount(place)
  await expect.poll(() => place.textContent).toContain('No members found.')

  site.next(api, 'lose')
  site.next(api, { reply: [{ iUserId: 1, sFullName: 'Joana' }] })
  site.next('vtbusinesspages/join', { reply: { result: { iTotalMember: 1 } } })
  await new BusinessActions(business).changeItem({ api: 'vtbusinesspages/join' })
  await vi.advanceTimersByTimeAsync(5000)
  await expect.poll(() => place.textContent).toContain('Joana')
  expect(alert).not.toHaveBeenCalled()
})
