import { expect, it } from 'vitest'

it('lets all letters follow the phone, and icons their own size', () => {
  const files = import.meta.glob<string>('/app/**/*.{vue,css}', { query: '?raw', import: 'default', eager: true })
  const fixed = Object.keys(files).filter(path => /font-size: [\d.]+px/.test(files[path]!))
  expect(fixed, 'take a size from theme.css, or --icon for an icon').toEqual([])
})
