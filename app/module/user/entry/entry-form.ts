import { Controller } from '@/global/base/Controller'
import { t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import type { SendOptions } from '@/global/request/send'

export type Check = [field: string, isWrong: boolean, text: string]

/** A form with checks in order. The first that fails is said in an alert and then stands beside its field. */
export class EntryForm extends Controller {
  errors: Record<string, string> = {}

  /** Where the form leads says that it went well; a reply's own message would only stand in the way. */
  override send<T = any>(api: string, data?: object, options?: SendOptions): Promise<T | undefined> {
    return super.send<T>(api, data, { toast: false, ...options })
  }

  passes(checks: Check[]): boolean {
    const failed = checks.find(([, isWrong]) => isWrong)
    this.errors = {}
    if (!failed) return true
    const [field, , text] = failed
    this.errors[field] = t(text)
    $modal.alert(t(text)).then(() => document.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus())
    return false
  }

  /** Typing is the answer to an error. */
  forgetErrors(): void {
    this.errors = {}
  }
}
