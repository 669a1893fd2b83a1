import { expect, it, onTestFinished, vi } from 'vitest'
import { type English, setLanguage } from '@/global/language/language'
import { BackStack } from './history'

function open(start: string) {
  const exit = vi.fn()
  const shown = { path: start }
  const unrecorded = new Set<string>()
  const stack = new BackStack({
    path: () => shown.path,
    go: path => {
      stack.continueVisit(path)
      visit(path)
    },
    home: () => 'home',
    exit,
  })
  function visit(path: string, title?: English) {
    shown.path = path
    if (!unrecorded.has(path)) stack.push(title, path === '/home')
  }
  visit(start)
  return { stack, visit, unrecorded, exit, shown }
}

it.each([
  { name: 'the last three screens, then the root', visits: 'B C D E', back: '/D /C /home exit' },
  { name: 'one entry for the same address twice in a row', visits: 'B C C', back: '/B /home exit' },
  { name: 'a loop, step by step', visits: 'B C B', back: '/C /B /home exit' },
  { name: 'past a screen that is not recorded', visits: 'B x', back: '/B /home exit' },
  { name: 'nothing from before a root', visits: 'B C home D', back: '/home exit' },
])('goes back through $name', ({ visits, back }) => {
  const { stack, visit, unrecorded, exit, shown } = open('/home')
  unrecorded.add('/x')
  for (const path of visits.split(' ')) visit('/' + path)
  const way = back.split(' ').map(() => {
    const next = stack.getPrev().path
    stack.back()
    if (exit.mock.calls.length) return 'exit'
    expect(shown.path).toBe(next)
    return next
  })
  expect(way.join(' ')).toBe(back)
})

it('retitles the current entry, drops an address everywhere and takes a new root', () => {
  const { stack, visit, exit } = open('/A')
  visit('/B', 'Loading')
  expect(stack.push('A resume')).toMatchObject([{ path: '/A' }, { path: '/B', title: 'A resume' }])
  visit('/A')
  expect(stack.splice()).toMatchObject([{ path: '/B', title: 'A resume' }])
  expect(stack.getPrevTitle()).toBe('A resume')

  expect(stack.setRoot()).toEqual([])
  stack.back()
  expect(exit).toHaveBeenCalledOnce()
})

it('names the previous screen in the current language, or as its last visit has shown it', () => {
  const { stack, visit } = open('/A')
  for (const path of ['/group', '/member', '/group']) {
    stack.startVisit()
    visit(path)
  }
  stack.setShownTitle('New name')
  stack.back()
  expect(stack.getPrevTitle()).toBe('New name')

  for (const tab of ['Songs', 'Albums']) {
    visit(`/artist/${tab}`)
    stack.setShownTitle(tab)
  }
  expect(stack.getPrevTitle()).toBe('Songs')

  visit('/videos', 'Videos')
  visit('/video')
  onTestFinished(() => setLanguage('en', 'en'))
  setLanguage('de', 'en', { Videos: 'Filme' })
  expect(stack.getPrevTitle()).toBe('Filme')
})
