import { afterEach, expect, it, vi } from 'vitest'
import dayjs from 'dayjs'
import { watch } from 'vue'
import { mockSite } from '../../../site/testing'
import { headers } from '@/global/request/http2'
import { plural, t } from '@/global/language/language'
import { applyStoredLanguage } from './chosen-language'
import { changeLanguage } from './other-language'

afterEach(async () => {
  localStorage.clear()
  await applyStoredLanguage()
})

it.each([
  ['null', 'en', 'en', ['1 day', '0 days']],
  ['my site', 'my site', 'en', ['1 day', '0 days']],
  ['pt_BR', 'pt_BR', 'pt-br', ['1 day', '0 day']],
  ['de_DE', 'de_DE', 'de', ['1 day', '0 days']],
  ['ar', 'ar', 'ar', ['1 day', '0 days']],
  ['ja', 'ja', 'ja', ['1 day', '0 days']],
  ['no', 'no', 'nb', ['1 day', '0 days']],
])('counts in whatever language is stored: "%s"', async (stored, sent, locale, texts) => {
  mockSite()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  localStorage.setItem('lang', stored)
  await applyStoredLanguage()
  expect([headers.kl4lang, dayjs.locale()]).toEqual([sent, locale])
  expect([1, 0].map(count => plural(count, '%s day', '%s days'))).toEqual(texts)
})

it('finds the translations of texts that the site has in another wording, escaped, or without their values', async () => {
  const site = mockSite()
  const reply = {
    'Tag to undo': 'Zurücknehmen',
    'Hide all from': 'Verstecke alles von',
    ' votes': ' Stimmen',
    and: 'und',
    'high fived this.': 'gefällt das.',
    '- Support': '- Hilfe',
    'You can add maximum {{iMaxCover}} cover photos': 'Höchstens {{iMaxCover}} Titelbilder',
    '%s posts': 'Beiträge: %s',
    posts: 'Beiträge',
    'Goals Shared With ': 'Ziele gemeinsam mit ',
    'Let&#039;s do this.': 'Auf geht&#039;s.',
  }
  site.next('core/phrases', { reply })
  expect(await changeLanguage('de')).toBe(true)
  expect([
    t('Tap to undo'),
    t('Hide all from %s', 'Ana'),
    t('%s votes', 3),
    t('%s and %s high fived this.', 'Ana', 'Rui'),
    t('Support'),
    t('Goals Shared With'),
    t('You can add maximum %s cover photos', 4),
    t('%s posts', 2),
    t("Let's do this."),
    t('Add %s task here...', 'first'),
  ]).toEqual([
    'Zurücknehmen',
    'Verstecke alles von Ana',
    '3 Stimmen',
    'Ana und Rui gefällt das.',
    'Hilfe',
    'Ziele gemeinsam mit',
    'Höchstens 4 Titelbilder',
    'Beiträge: 2',
    "Auf geht's.",
    'Add first task here...',
  ])
})

it('keeps a name from turning the words around it', () => {
  expect(t('%s of %s: %s', 'Ana', 7, 'محمد')).toBe('Ana of 7: \u2068محمد\u2069')
})

it('speaks the chosen language at once, and from the first screen on when the app starts again', async () => {
  const site = mockSite()
  const yesterday = dayjs().subtract(1, 'day')
  const drawn: string[] = []
  watch(
    () => `${t('Settings')} ${yesterday.fromNow()}`,
    text => drawn.push(text),
    { immediate: true, flush: 'sync' },
  )
  site.next('core/phrases', 'refuse')
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect(await changeLanguage('de')).toBe(false)
  expect([headers.kl4lang, localStorage.getItem('lang')]).toEqual(['en', null])
  expect(await changeLanguage('de')).toBe(true)
  expect(drawn).toEqual(['Settings a day ago', 'Einstellungen vor einem Tag'])

  await changeLanguage('en')
  localStorage.setItem('lang', 'de')
  site.next('core/phrases', 'lose')
  await applyStoredLanguage()
  expect(t('Settings')).toBe('Einstellungen')
})

it('holds the first screen up only for a moment, and changes it once the phrases are there', async () => {
  const site = mockSite()
  localStorage.setItem('lang', 'de')
  const answer = site.handle
  let goOn = () => {}
  site.handle = async call => {
    await new Promise<void>(done => (goOn = done))
    return answer.call(site, call)
  }
  vi.useFakeTimers()
  const started = applyStoredLanguage()
  await vi.advanceTimersByTimeAsync(2000)
  await started
  expect(t('Settings')).toBe('Settings')
  vi.useRealTimers()
  goOn()
  await expect.poll(() => t('Settings')).toBe('Einstellungen')
})
