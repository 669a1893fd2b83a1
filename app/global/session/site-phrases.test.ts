import { readdirSync, readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { siteWordings } from './site-phrases'

it('names only texts that the app still has', () => {
  const files = readdirSync('app', { recursive: true, encoding: 'utf8' })
  const isCode = (file: string) => /\.(ts|vue)$/.test(file) && !/site-phrases|\.test\./.test(file)
  const code = files.filter(isCode).map(file => readFileSync(`app/${file}`, 'utf8'))
  // Long texts stand on several lines.
  const all = code
    .join('')
    .replace(/' \+\s+'/g, '')
    .replaceAll("\\'", "'")
  expect(Object.keys(siteWordings).filter(text => !all.includes(text))).toEqual([])
})
