import { ref, watch } from 'vue'
import { nativeControl } from '@/global/device/native-control'
import { hasOverlay } from '@/global/dialog/show-overlay'
import { $menu } from '@/global/navigation/menu'
import { $viewer } from '@/global/session/viewer'

/**
 * Connects the phone's native side menu, which replaces the app's left menu. It opens and is locked whenever the left menu
 * would be, and highlights the line of the package whose screen is open.
 */
export function setUpNativeMenu(): void {
  const { toggleMenu, lockMenu, unlockMenu, setActiveItem } = nativeControl
  const isFull = ref(false)
  document.addEventListener('fullscreenchange', () => (isFull.value = !!document.fullscreenElement))
  watch(
    () => !$viewer.isKnown() || $menu.isLocked || hasOverlay() || isFull.value,
    isLocked => (isLocked ? lockMenu() : unlockMenu()),
    { immediate: true },
  )
  watch(
    () => $menu.active,
    name => name && setActiveItem(name),
    { immediate: true },
  )
  watch(
    () => $menu.opened,
    side => {
      if (side !== 'left') return
      // The app's own left menu doesn't exist here, so it mustn't count as open.
      $menu.close()
      toggleMenu()
    },
    { immediate: true, flush: 'sync' },
  )
}
