import { reactive } from 'vue'

/** Which side menu is open. The shell draws both. */
export const $menu = reactive({
  opened: '' as '' | 'left' | 'right',
  isLocked: false,

  toggle(side: 'left' | 'right'): void {
    if ($menu.opened === side) $menu.close()
    else if (!$menu.isLocked) $menu.opened = side
  },
  close(): void {
    $menu.opened = ''
  },
})
