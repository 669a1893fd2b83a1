import { BaseController } from '@/global/base/BaseController'
import { t } from '@/global/language/language'
import { Member } from '../model/user'

const sections = ['partners', 'mentors', 'authors', 'channels'] as const

export class UserDiscoverAllCtrl extends BaseController {
  isLoaded = false
  people: Record<(typeof sections)[number], Member[]> = { partners: [], mentors: [], authors: [], channels: [] }

  constructor() {
    super()
    void this.load()
  }

  async load(cache?: false): Promise<void> {
    const reply = await this.send(
      'user/getDiscoverAll',
      { fields: 'id,title,imgIcon,followers' },
      { method: 'get', cache, failText: t('Cannot load data from server') },
    )
    if (reply)
      for (const name of sections) this.people[name] = (reply[name] ?? []).map((row: object) => Member.from(row))
    else if (!this.isLoaded) return this.goBack()
    this.isLoaded = true
  }
}
