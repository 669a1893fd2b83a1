import { keepItemsInSync } from '@/global/base/item/item-events'
import { Loader } from '@/global/base/load/loader'
import { renewRecords } from '@/global/request/records'
import type { Reply } from '@/global/request/reply'
import { readList } from '@/global/request/values'
import { Channel, Member } from '../user'

const sections = ['partners', 'mentors', 'authors', 'channels'] as const

export class DiscoverPage extends Loader {
  people: Record<(typeof sections)[number], Member[]> = { partners: [], mentors: [], authors: [], channels: [] }

  constructor() {
    super(
      'user/getDiscoverAll',
      { fields: 'id,title,imgIcon,followers' },
      {
        replyNeeds: 'any field',
        failText: 'Cannot load data from server',
        onReply: reply => this.updatePeople(reply),
      },
    )
    // The same member may be listed both as a mentor and as an author. Following them must show in both places.
    keepItemsInSync(() => Object.values(this.people).flat())
  }

  private updatePeople(reply: Reply): void {
    for (const name of sections) {
      const itemModel = name === 'channels' ? Channel : Member
      const people = readList(reply[name]).map(row => itemModel.from(row))
      this.people[name] = renewRecords(this.people[name], people, person => person.getId())
    }
  }
}
