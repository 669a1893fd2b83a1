import { ListController } from '@/global/base/list/list-controller'
import type { Model } from '@/global/base/item/model'
import type { Query } from '@/global/base/list/paging'

export const listOfTeam = <T extends Model>(iTeamId: string, api: string, itemModel: new () => T, more?: Query) =>
  new ListController<T>({
    apiService: api,
    itemModel,
    query: { iLimit: 20, sSearch: '', iTeamId, ...more },
  })
