import { expect, it } from 'vitest'
import { emoticons, toPostMarkup } from '../../../../site/content/markup.ts'
import { readPost } from './read-post'
import {
  applyInput,
  findRestOfName,
  findTypedName,
  toTextWithTokens,
  toMentionText,
  type MentionText,
} from './mention-text'

it.each([
  ['Plain, with "both" \'quotes\' & <b>signs</b> &amp; entities'],
  ['Two lines\nand\n\n  a third one, indented\n'],
  ['Thank you, [x=user@2]Ana Prado[/x]! And [x=group@2]Night owls & larks[/x].'],
  ['[x=user@9]Sam O’Connor[/x]:grin::grin:\n:coffee: #running'],
])('reads back what was posted: %s', posted => {
  const written = readPost(toPostMarkup(posted), emoticons)
  expect(toTextWithTokens(written)).toBe(posted)
  expect(written.text).not.toContain('[x=')
})

it.each([
  ['both kinds of quotes', `<img src="/e/grin.png"> <img src='/e/grin.png'/>`, ':) :)'],
  ['a picture that no emoticon has', `a<img src="/e/other.png" />b`, 'ab'],
  ['a picture without an address', 'a<img />b', 'ab'],
  ['a link', '<a external-url="https://a.example/" href="#">a.example</a>', 'a.example'],
  ['a name as older posts have it', '<a ng-url="#/app/user/5">Ana\uFEFF</a>', '[x=user@5]Ana[/x]'],
  ['paragraphs', '<p>One</p>\n<p>Two</p>', 'One\nTwo'],
  ['something that would run', '<script>a</script><img src="x" onerror="throw 1">', 'a'],
])('reads %s', (_what, html, text) => {
  const emoticons = [
    { title: '', text: ':)', image: 'https://a.example/e/grin.png' },
    { title: '', text: ':(', image: false as never },
  ]
  expect(toTextWithTokens(readPost(html, emoticons))).toBe(text)
})

const ana = { type: 'user', id: 2, title: 'Ana' }
/** Two members of the same name, who must not be confused. */
const twoAnas: MentionText = {
  text: 'AnaAna!',
  mentions: [
    { ...ana, at: 0 },
    { ...ana, id: 3, at: 3 },
  ],
}

it.each([
  ['typed before a name', twoAnas, 'Oh AnaAna!', 3, 'Oh [x=user@2]Ana[/x][x=user@3]Ana[/x]!'],
  ['the first of two taken out', twoAnas, 'Ana!', 0, '[x=user@3]Ana[/x]!'],
  ['the second of two taken out', twoAnas, 'Ana!', 3, '[x=user@2]Ana[/x]!'],
  ['changed within', twoAnas, 'AnnaAna!', 2, 'Anna[x=user@3]Ana[/x]!'],
  ['typed right behind', twoAnas, 'AnaaAna!', 4, '[x=user@2]Ana[/x]a[x=user@3]Ana[/x]!'],
  ['all replaced', twoAnas, 'No', 2, 'No'],
  ['corrected before the caret', twoAnas, 'AnaAna?', 3, '[x=user@2]Ana[/x][x=user@3]Ana[/x]?'],
  ['the first letter', toMentionText(), 'a', 1, 'a'],
])('keeps the mentions when a text changes: %s', (_what, written, text, caret, tokens) => {
  expect(toTextWithTokens(applyInput(written, text, caret))).toBe(tokens)
})

it.each([
  ['Thanks @ana', 'ana'],
  ['(@Ana Pra', 'Ana Pra'],
  ['Thanks @ana ', 'ana '],
  ['Merci,@Émile', 'Émile'],
  ['ありがとう＠えみり', 'えみり'],
  ['ขอบคุณนี้@แอน', 'แอน'],
  ['joana@example.com', undefined],
  ['joana4@example.com', undefined],
  ['rené@example.com', undefined],
  ['@ana thanks for', undefined],
])('finds the name that is being typed: %s', (text, name) => expect(findTypedName(text)).toBe(name))

it.each([
  ['rco, thanks', 'rco'],
  ['rco da Vinci thanks', 'rco da Vinci'],
  [' da Vinci Po!', ' da Vinci Po'],
  [' da noi', ''],
  ['nci', 'nci'],
  ['thanks a lot', ''],
  [' is here', ''],
  ['', ''],
])('finds what is left of "Marco da Vinci Po" behind the caret: %s', (text, rest) =>
  expect(findRestOfName(text, 'Marco da Vinci Po')).toBe(rest),
)
