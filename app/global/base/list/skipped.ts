import { getVersion, isOutdated } from '@/global/request/changes'

/**
 * When a row goes, the site's later rows move up, and the next page would skip as many. This tells how many pages to ask for
 * again.
 */
export class Skipped {
  /** Rows that went since the last page. */
  gone = 0
  /** The last pages that came while the member was changing something: a row may go for that. */
  unsure = 0
  private pages = 0
  private version = 0

  addPage(): void {
    this.pages++
    this.unsure = this.gone || isOutdated(this.version) ? this.unsure + 1 : 0
    this.version = getVersion()
  }

  /** `length`: how many rows there are in all. */
  take(length: number): number {
    const pages = this.gone && Math.ceil((this.gone * this.pages) / length) + this.unsure
    this.gone = 0
    return pages
  }
}
