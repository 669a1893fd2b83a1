import { ListController } from '@/global/base/list/list-controller'
import type { ListSettings } from '@/global/base/list/list-settings'
import type { Model } from '@/global/base/item/model'
import type { Query } from '@/global/base/list/paging'

export const createTeamList = <T extends Model>(iTeamId: string, settings: ListSettings<T>, more?: Query) =>
  new ListController<T>({ ...settings, query: { iLimit: 20, sSearch: '', iTeamId, ...more } })
