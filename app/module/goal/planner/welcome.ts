import { BaseController } from '@/global/base/base-controller'
import { goToSection } from '@/global/navigation/navigation'
import { importData } from '@/module/user/entry/finish-signup'

/** Greets a new member while the site is still setting up their account. */
export class Welcome extends BaseController {
  isWaiting = false

  /** Asks for the member again if the last try failed; the import says what went wrong. */
  async goToHomePage(): Promise<void> {
    if (this.isWaiting) return
    this.isWaiting = true
    const isKnown = await importData()
    this.isWaiting = false
    if (isKnown && !this.closed) goToSection('#/app/goals')
  }
}
