import { $menu } from '@/global/navigation/menu'
import { goBack, goHome, goToPage } from '@/global/navigation/navigation'
import { type Action, openSheet } from '@/global/dialog/overlay'
import { closeKeyboard } from '@/global/device/state'
import { Controller } from './controller'

/** What every screen's controller can do: move through the app and offer a choice of actions. */
export class BaseController extends Controller {
  // None leads anywhere once the screen is gone: a late answer must not take anybody off the next one.
  goBack(): void {
    if (!this.closed) void goBack()
  }
  goToPage(address: string): void {
    if (!this.closed) goToPage(address)
  }
  goHome(): void {
    if (!this.closed) goHome()
  }
  toggleRightSideMenu(): void {
    $menu.toggle('right')
    void closeKeyboard()
  }
  openSheet(actions: Action[]): Promise<void> {
    return openSheet(actions)
  }
}
