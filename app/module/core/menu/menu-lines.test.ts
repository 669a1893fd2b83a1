import { expect, it, vi } from 'vitest'
import { mockSite } from '../../../../site/testing'
import { readList } from '@/global/request/values'
import { t } from '@/global/language/language'
import { addPackage } from '@/global/navigation/routes'
import type { Screen } from '@/global/screens'
import { startSession } from '@/global/session/session'
import { $coreMenu } from './core-menu'
import { getLeftMenuGroups } from './menu-lines'

const screen = (path: string, more?: Partial<Screen>) => ({
  name: path,
  path,
  component: async () => ({ default: {} }),
  ...more,
})
addPackage({
  name: 'test',
  menu: [
    { label: 'News Feed', icon: 'feed', address: '#/app/newsfeed' },
    { label: 'Privacy', icon: 'shield', address: '#/app/privacy', isLast: true },
  ],
  screens: [
    screen('/newsfeed'),
    screen('/privacy'),
    screen('/videos', { permission: 'video.view' }),
    screen('/forums', { permission: 'forum.view' }),
    screen('/signup', { endsSession: true }),
  ],
})
$coreMenu.start()
const shown = () =>
  getLeftMenuGroups().flatMap((lines, i) => [...(i ? ['-'] : []), ...lines.map(({ label }) => t(label))])
const own = ['News Feed', '-', 'Privacy']

it.each([
  ['nothing', [], own],
  ['only lines that may not be shown', [{ label: 'Out', path: 'app/signup' }, null, 'x'], own],
  [
    'allowed and other lines',
    [
      { type: 'devider' },
      { label: 'Log out', path: '#/app/signup' },
      { label: 'Mine &amp; yours', path: 'app/videos' },
      { type: 'devider' },
      { label: 'Shop', path: 'app/shop' },
      { label: 'Elsewhere', path: 'https://example.com' },
      { label: 'Script', path: 'javascript:alert(1)' },
      { type: 'devider' },
      { label: 'Forums', path: 'app/forums' },
      { label: '', path: 'app/newsfeed' },
      { label: 'What’s new', path: 'app/newsfeed' },
    ],
    ['Mine & yours', '-', 'What’s new', '-', 'Privacy'],
  ],
])('shows the left menu if the site sends %s', async (_what, lines, expected) => {
  const site = mockSite()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  site.next('core/allows', { reply: { 'video.view': 1 } })
  site.next('core/left_nav', { reply: lines })
  startSession({ token: 'sample-token', iUserId: 1 })
  await expect.poll(() => $coreMenu.get()).toEqual(readList(lines))
  await expect.poll(shown).toEqual(expected)
})
