import { changingSince, tick } from '@/global/request/changes'

/**
 * When a row goes, the site's later rows move up, and the next page would skip as many. This tells how many pages must be
 * asked again, also when the row went while others were on their way.
 */
export class Shifts {
  /** The most rows that a page has brought. */
  private size = 1
  /** When each page came. */
  private pages: number[] = []
  private gone = 0
  private goneSince = Infinity
  private lastGone = 0

  addPage(length: number): void {
    this.size = Math.max(this.size, length)
    this.pages.push(tick())
  }

  addGone(): void {
    this.gone++
    this.goneSince = Math.min(this.goneSince, changingSince())
    this.lastGone = tick()
  }

  isGoneAfter(time: number): boolean {
    return this.lastGone > time
  }

  /** The pages that came when the site may already have moved its rows. */
  countUnsure(): number {
    return this.pages.filter(time => time > this.goneSince).length
  }

  /** How many pages to go back, once. */
  take(): number {
    const pages = Math.ceil(this.gone / this.size) + this.countUnsure()
    this.gone = 0
    this.goneSince = Infinity
    return pages
  }
}
