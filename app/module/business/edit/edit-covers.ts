import { type Picture, Pictures, sendPicture } from '@/global/base/form/pictures'
import { readInteger, readList } from '@/global/request/values'
import { plural } from '@/global/language/language'
import { $http2 } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import { formScreen } from '@/global/ui/form/form-screen'

const readCovers = ({ aCoverPhotosEdit }: Reply): Picture[] =>
  readList(aCoverPhotosEdit).map(({ iCoverId: id, sPhotoUrl: src }) => ({ id, src }))

/** The pictures at the top of a business page: some may go, others come, up to as many as the site lets it have. */
export default formScreen(({ iBusinessId }) => {
  const covers = new Pictures({
    drop: async aCoverIds =>
      aCoverIds.length ? $http2.post('vtbusinesspages/delete_cover', { aCoverIds, iBusinessId }) : {},
    // Before that there may be no room for the new ones.
    dropsFirst: true,
    read: async () => readCovers(await $http2.get('vtbusinesspages/detail', { iBusinessId }, { cache: false })),
    add: src => sendPicture('vtbusinesspages/upload_cover', src, { iBusinessId }),
  })
  return {
    title: 'Update Cover Photos',
    load: { api: 'vtbusinesspages/detail', method: 'get', data: { iBusinessId } },
    fill: reply => {
      covers.show(readCovers(reply))
      return { covers }
    },
    fields: (_data, reply) => {
      const max = readInteger(reply.iMaxCover)
      return [
        {
          name: 'covers',
          label: ['%s', plural(max, 'You can add maximum %s cover photo', 'You can add maximum %s cover photos')],
          kind: 'pictures',
          input: { max },
        },
      ]
    },
    api: 'vtbusinesspages/upload_cover',
    sending: { via: covers.save },
  }
})
