import { isSameId, type Id } from '@/global/request/values'

interface Recipient {
  id: Id
  /** Markup, as the site writes it. */
  name: string
}

/** The recipients of a message, or other members who are looked for by name. */
export class Recipients {
  /** A name that is being typed. */
  typed = ''

  constructor(
    readonly chosen: Recipient[],
    /** They are given by where the message was begun. */
    readonly isLocked: boolean,
    private readonly max?: number,
  ) {}

  get isFull(): boolean {
    return this.isLocked || this.chosen.length >= (this.max ?? Infinity)
  }

  add(recipient: Recipient): void {
    if (!this.chosen.some(({ id }) => isSameId(id, recipient.id))) this.chosen.push(recipient)
    this.typed = ''
  }
  remove(index: number): void {
    this.chosen.splice(index, 1)
  }
}
