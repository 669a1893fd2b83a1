import { expect, it } from 'vitest'
import { Goal } from './goal'

it('turns the links in a message into bold words', () => {
  const link = (text: string) => `<a href="#/app/user/2">${text}</a>`
  const sMessage = `${link('Ana')}</a> has joined ${link('Run')}, ${link('<b>now</b>')}`
  expect(Goal.from({ sMessage }).getMessageParsed()).toBe(`<b>Ana</b> has joined <b>Run</b>, ${link('<b>now</b>')}`)
})
