import { t } from '@/global/service/language'
import { $menu } from '@/global/service/menu'
import { goBack, goHome, goToPage } from '@/global/service/navigation'
import { type Action, openSheet } from '@/global/service/overlay'
import { $history } from '@/global/service/router'
import { closeKeyboard } from '@/global/device/state'
import { Controller } from './Controller'

/** What every screen's controller can do: move through the app and offer a choice of actions. */
export class BaseController extends Controller {
  /** Does nothing once the screen is gone, so that a late answer leads nobody off the next one. */
  goBack(): void {
    if (!this.closed) void goBack()
  }
  goToPage(path: string): void {
    goToPage(path)
  }
  goHome(): void {
    goHome()
  }
  getPrevPageTitle(): string {
    return t($history.getPrev().title)
  }
  toggleLeftSideMenu(): void {
    $menu.toggle('left')
  }
  toggleRightSideMenu(): void {
    $menu.toggle('right')
    void closeKeyboard()
  }
  openSheet(actions: Action[]): Promise<void> {
    return openSheet(actions)
  }
}
