import { ListController } from '@/global/base/list/list-controller'
import type { Query } from '@/global/base/list/paging'
import { BoardPost } from './board-post'
import type { Board } from './boards'

export const boardQuery = { iLimit: 20, sSearch: '', iChannelId: 0 }

export const createPostList = ({ requests }: Board, query: Query = boardQuery) =>
  new ListController({
    apiService: requests.list,
    itemModel: BoardPost,
    query,
  })
