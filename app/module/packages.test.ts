import { createApp } from 'vue'
import { expect, it } from 'vitest'
import { $menu } from '@/global/navigation/menu'
import { router } from '@/global/navigation/router'
import { addPackage } from '@/global/navigation/routes'
import core from './core/main'
import LeftMenu from './core/menu/left-menu.vue'
import planner from './goal/planner/main'
import later from './packages'
import entry from './user/entry/main'

const packages = [core, entry, planner, ...later]

packages.forEach(addPackage)
const screens = packages.flatMap(({ screens = [] }) => screens)

// A parameter can stand where the path of another screen has a fixed word. Then that screen might open instead.
it.each(screens)('$path opens at its own address', ({ path, sample = path }) => {
  expect(sample, 'An address with parameters needs a sample').not.toContain(':')
  expect(router.resolve('/app' + sample).name).toBe(path)
})

it('refuses two screens with one path', () => {
  expect(() => addPackage({ name: 'second', screens: [screens[0]!] })).toThrow(screens[0]!.path)
})

it('marks one line of the left menu on the screens of a package', () => {
  const place = document.createElement('div')
  $menu.active = 'goal'
  const app = createApp(LeftMenu)
  app.mount(place)
  expect(place.querySelectorAll('[aria-current]')).toHaveLength(1)
  app.unmount()
})
