import { getVersion, isOutdated } from '@/global/request/changes'

/**
 * When a row is deleted, all later rows move up on the site, and the next page would skip one. This counts how many of
 * the last pages must be asked for again.
 */
export class Skipped {
  /** How many rows were deleted since the last page. */
  gone = 0
  /** How many of the last pages came while the member was changing something, which may have deleted a row. */
  unsure = 0
  private pages = 0
  private version = 0

  addPage(): void {
    this.pages++
    this.unsure = this.gone || isOutdated(this.version) ? this.unsure + 1 : 0
    this.version = getVersion()
  }

  /** Answers how many pages to ask for again, and begins to count anew. `length` is that of the whole list. */
  take(length: number): number {
    const pages = this.gone && Math.ceil((this.gone * this.pages) / length) + this.unsure
    this.gone = 0
    return pages
  }
}
