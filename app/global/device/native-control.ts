import { registerPlugin } from '@capacitor/core'

/** An entry, or the line between two. */
interface MenuItem {
  type: 'item' | 'devider'
  icon: string
  label: string
  path: string
}

interface MenuMember {
  image: string
  icon: string
  label: string
  path: string
}

const service = registerPlugin<Record<string, (message: { arguments: unknown[] }) => Promise<void>>>('NativeControl')

/** Nothing waits for an answer: what the phone doesn't know has no effect. */
const send = (action: string, ...list: unknown[]) => void service[action]!({ arguments: list }).catch(() => {})

/** A side menu that the phone draws outside the page, in place of the left one. Only builds with its plug-in have it. */
export const nativeControl = {
  showMenu: () => send('showPrimarySlidingMenu'),
  hideMenu: () => send('hidePrimarySlidingMenu'),
  toggleMenu: () => send('togglePrimarySlidingMenu'),
  lockMenu: () => send('lockPrimaryMenu'),
  unlockMenu: () => send('unlockPrimaryMenu'),
  setActiveMenu: (name: string) => send('setActivePrimaryMenu', name),
  setActiveItem: (name: string) => send('setActiveItem', name),
  updateMenuItems: (items: MenuItem[]) => send('updateMenuItems', ...items),
  updateMenuViewer: (member: MenuMember) => send('updateMenuViewer', member),
}
