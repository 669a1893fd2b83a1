import { createApp } from 'vue'
import { expect, it, onTestFinished, vi } from 'vitest'
import { useSite } from '../../../../site/testing'
import ArticleBrowser from './article-browser.vue'

it('lists articles by tab, category and text', async () => {
  const site = useSite()
  // Everything is in sight, so all pages load.
  vi.stubGlobal('IntersectionObserver', function (run: (entries: object[]) => void) {
    const observe = () => queueMicrotask(() => run([{ isIntersecting: true }]))
    return { observe, unobserve: vi.fn(), disconnect: vi.fn() }
  })
  Element.prototype.scrollTo = vi.fn()
  const place = document.createElement('div')
  const app = createApp(ArticleBrowser)
  app.mount(place)
  onTestFinished(() => app.unmount())

  const countRows = () => place.querySelectorAll('article').length
  const getLast = () => site.asked('goal/articleListFetch').at(-1)
  const tap = (name: string) =>
    [...place.querySelectorAll('button')].find(button => button.textContent.trim() === name)!.click()
  await expect.poll(() => countRows()).toBe(55)
  expect(site.asked('goal/articleListFetch')[0]).toEqual({
    featured: '1',
    order: 'featured',
    order_direction: 'ASC',
    draft: '0',
    search: '1',
    limit: '10',
    page: '1',
    type: 'article',
    sSearch: '',
    iCategoryId: '',
    sType: 'article_recommended',
    checkPage: '1',
  })

  const search = place.querySelector<HTMLInputElement>('[type=search]')!
  search.value = 'orchard'
  search.dispatchEvent(new Event('input'))
  tap('Popular')
  await expect.poll(() => countRows()).toBe(1)
  expect(getLast()).toMatchObject({ order: 'view_count', sSearch: 'orchard', sType: 'article_popular', page: '1' })

  const category = place.querySelector('select')!
  category.selectedIndex = [...category.options].findIndex(({ text }) => text === 'Career')
  category.dispatchEvent(new Event('change'))
  await expect.poll(() => place.textContent).toContain('No channel found')
  expect(getLast()).toMatchObject({ owner_id: 'creation_date', enabled: '1', iCategoryId: '102' })
})
