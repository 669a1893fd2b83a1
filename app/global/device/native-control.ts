import { registerPlugin } from '@capacitor/core'

/** An entry of the menu, or a line between two entries. */
interface MenuItem {
  /** The plug-in expects this spelling. */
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

type Command = (message: { arguments: unknown[] }) => Promise<void>
const plugin = registerPlugin<Record<string, Command>>('NativeControl')

/** Calls the plug-in without waiting for a result. Commands that it doesn't know have no effect. */
const callPlugin = (action: string, ...list: unknown[]) => void plugin[action]!({ arguments: list }).catch(() => {})

/**
 * A side menu that a plug-in draws outside the web page, in place of the app's left menu. Only builds with the plug-in
 * have it.
 */
export const nativeControl = {
  showMenu: () => callPlugin('showPrimarySlidingMenu'),
  hideMenu: () => callPlugin('hidePrimarySlidingMenu'),
  toggleMenu: () => callPlugin('togglePrimarySlidingMenu'),
  lockMenu: () => callPlugin('lockPrimaryMenu'),
  unlockMenu: () => callPlugin('unlockPrimaryMenu'),
  setActiveMenu: (name: string) => callPlugin('setActivePrimaryMenu', name),
  setActiveItem: (name: string) => callPlugin('setActiveItem', name),
  updateMenuItems: (items: MenuItem[]) => callPlugin('updateMenuItems', ...items),
  updateMenuViewer: (member: MenuMember) => callPlugin('updateMenuViewer', member),
}
