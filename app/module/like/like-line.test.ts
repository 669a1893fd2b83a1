import { beforeEach, expect, it } from 'vitest'
import { Model } from '@/global/base/item/model'
import { $viewer } from '@/global/session/viewer'
import { getLikeLine } from './like-line'

beforeEach(() => $viewer.set({ iUserId: 1, sTitle: 'Joana' }))

const joana = { iUserId: '1', sTitle: 'Joana' }
const ana = { iUserId: 2, sTitle: 'Ana' }

it.each([
  ['nobody', { iTotalLike: 0, bCanLike: 1 }, undefined],
  ['one other', { iTotalLike: 1, aUserLike: [ana] }, ['Ana', 0]],
  ['the member first, wherever they stand in the list', { iTotalLike: '3', bIsLiked: 1, aLikes: [ana] }, ['You', 2]],
  ['somebody else after the member has taken back their like', { iTotalLike: 2, aUserLike: [joana, ana] }, ['Ana', 1]],
  ['a number alone when the site names nobody', { iTotalLike: 3, aUserLike: 'none' }, ['', 3]],
])('names %s', (_case, fields, expected) => {
  const line = getLikeLine(Model.from(fields), 'like')
  expect(line && [line.name, line.others]).toEqual(expected)
})

it('links to a group, and not to the member with the same id', () => {
  const aUserLike = [{ id: 1, type: 'group', title: 'Owls' }]
  expect(getLikeLine(Model.from({ iTotalLike: 1, aUserLike }), 'like')).toMatchObject({
    name: 'Owls',
    url: '#/app/group/1',
  })
})

it.each([
  ['nothing where dislikes are off', { iTotalDislike: 4 }, undefined],
  [
    'a number where names are hidden',
    { iTotalDislike: 4, bCanDislike: 1, bShowDislikeUsers: '0', aUserDislike: [ana] },
    [undefined, 4],
  ],
  [
    'names where they may be seen',
    { iTotalDislike: 4, bCanDislike: 1, bShowDislikeUsers: 1, aUserDislike: [ana] },
    ['Ana', 3],
  ],
])('shows %s', (_case, fields, expected) => {
  const line = getLikeLine(Model.from(fields), 'dislike')
  expect(line && [line.name, line.others]).toEqual(expected)
})
