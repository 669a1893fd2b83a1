import { expect, it } from 'vitest'
import { Goal } from './goal'

it('makes highlighted words of the links in a message', () => {
  const link = (text: string) => `<a href="#/app/user/2">${text}</a>`
  const sMessage = `${link('Ana')}</a> has joined ${link('Run')}, ${link('<b>now</b>')}`
  expect(Goal.from({ sMessage }).getMessageParsed()).toBe(
    `<span class="positive">Ana</span> has joined <span class="positive">Run</span>, ${link('<b>now</b>')}`,
  )
})
