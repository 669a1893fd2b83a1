import { BaseController } from '@/global/base/base-controller'
import { openAsRoot } from '@/global/navigation/navigation'
import { importData } from '@/module/user/entry/finish-signup'

/** Greets a new member while the site is still setting up their account. */
export class Welcome extends BaseController {
  isWaiting = false

  /** Opens the planner once the new account is ready. On failure, `importData` shows the reason, and nothing opens. */
  async goToHomePage(): Promise<void> {
    if (this.isWaiting) return
    this.isWaiting = true
    const isAccountReady = await importData()
    this.isWaiting = false
    if (isAccountReady && !this.closed) openAsRoot('#/app/goals')
  }
}
