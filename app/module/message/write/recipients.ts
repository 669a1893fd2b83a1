import { isSameId, type Id } from '@/global/request/values'

interface Recipient {
  id: Id
  /** As markup, like all names from the site. */
  name: string
}

/** The value of a `RecipientField`: the recipients of a message, or other members who are chosen by name. */
export class Recipients {
  /** The name that is being typed. */
  typed = ''

  constructor(
    readonly chosen: Recipient[],
    /** The recipients can't be changed, because they depend on where the message was started. */
    readonly isLocked: boolean,
    private readonly max?: number,
  ) {}

  get isFull(): boolean {
    return this.isLocked || this.chosen.length >= (this.max ?? Infinity)
  }

  /** Adds a recipient, and empties the search text. */
  add(recipient: Recipient): void {
    if (!this.chosen.some(({ id }) => isSameId(id, recipient.id))) this.chosen.push(recipient)
    this.typed = ''
  }
  remove(index: number): void {
    this.chosen.splice(index, 1)
  }
}
