import { expect, it } from 'vitest'

const files = import.meta.glob<string>('/app/**/*.{vue,css}', { query: '?raw', import: 'default', eager: true })

it.each([
  ['sizes of letters that follow the phone: take one from theme.css, or --icon for an icon', /font-size: [\d.]+px/],
  [
    'what the oldest phones can draw: they lack these',
    /\d([dls]v[hw]|r?lh|cq[whib])\b|color-mix\(|light-dark\(|@scope/,
  ],
])('has only %s', (_what, wrong) => {
  expect(Object.keys(files).filter(path => wrong.test(files[path]!))).toEqual([])
})
