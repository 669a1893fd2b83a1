import { nextTick } from 'vue'
import { expect, it, vi } from 'vitest'
import { nativeControl } from '@/global/device/native-control'
import { $menu } from '@/global/navigation/menu'
import { $viewer } from '@/global/session/viewer'
import { setUpNativeMenu } from './native-menu'

const { commands } = vi.hoisted(() => {
  const commands: unknown[][] = []
  const names = 'togglePrimarySlidingMenu lockPrimaryMenu unlockPrimaryMenu setActiveItem updateMenuItems'.split(' ')
  vi.stubGlobal('CapacitorCustomPlatform', { name: 'android', plugins: {} })
  vi.stubGlobal('Capacitor', {
    PluginHeaders: [{ name: 'NativeControl', methods: names.map(name => ({ name, rtype: 'promise' })) }],
    async nativePromise(_plugin: string, action: string, message: { arguments: unknown[] }) {
      commands.push([action, ...message.arguments])
      throw new Error('refused')
    },
  })
  return { commands }
})

it('opens the native menu of the phone instead of the left menu, if there is one', async () => {
  // The member may open the menu before the file with these commands is loaded.
  $menu.toggle('left')
  setUpNativeMenu()
  $viewer.set({ iUserId: 1 })
  await nextTick()
  $menu.isLocked = true
  $menu.active = 'event'
  await nextTick()
  $menu.opened = 'right'
  $menu.toggle('left')
  expect($menu.opened).toBe('')
  const line = { icon: '', label: 'Events', path: '/events', type: 'item' } as const
  nativeControl.updateMenuItems([line, { ...line, type: 'devider' }])
  await vi.waitFor(() =>
    expect(commands).toEqual([
      ['lockPrimaryMenu'],
      ['togglePrimarySlidingMenu'],
      ['unlockPrimaryMenu'],
      ['lockPrimaryMenu'],
      ['setActiveItem', 'event'],
      ['togglePrimarySlidingMenu'],
      ['updateMenuItems', line, { ...line, type: 'devider' }],
    ]),
  )
})
