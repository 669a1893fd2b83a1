import { BrowseController } from '@/global/base/list/browse-controller'
import { ListController } from '@/global/base/list/list-controller'
import type { Query } from '@/global/base/list/paging'
import { Business } from '../business'
import { starts, type View } from './views'

/** The business pages of the site, or those that the member has something to do with. */
export class BusinessesCtrl extends BrowseController<ListController<Business>> {
  constructor(sView: View) {
    const start = { iLimit: 10, iPage: 1, sView, sSearch: '', ...starts[sView], sOrder: 'business.business_id' }
    const list = new ListController({
      apiService: 'vtbusinesspages/fetch',
      itemModel: Business,
      getQueryData: () => ({ ...start }),
      noMoreText: 'No more businesses',
    })
    super(list, start)
  }

  /** Besides the usual fields, this list's request takes the whole place. */
  protected override toQuery(query: Query): Query {
    return { ...super.toQuery(query), aLocation: query.aLocation }
  }
}
