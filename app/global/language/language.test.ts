import { afterEach, expect, it, vi } from 'vitest'
import dayjs from 'dayjs'
import { headers } from '@/global/request/http2'
import { plural, startLanguage, t } from './language'

afterEach(async () => {
  localStorage.clear()
  await startLanguage()
  dayjs.locale('en')
})

it.each([
  ['null', 'en', 'en', ['1 day', '0 days']],
  ['my site', 'my site', 'en', ['1 day', '0 days']],
  ['pt_BR', 'pt_BR', 'pt-br', ['1 day', '0 day']],
])('counts in whatever language is stored: "%s"', async (stored, sent, locale, texts) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  localStorage.setItem('lang', stored)
  await startLanguage()
  expect([headers.kl4lang, dayjs.locale()]).toEqual([sent, locale])
  expect([1, 0].map(count => plural(count, '%s day', '%s days'))).toEqual(texts)
})

it('keeps a name from turning the words around it', () => {
  expect(t('%s of %s: %s', 'Ana', 7, 'محمد')).toBe('Ana of 7: \u2068محمد\u2069')
})
