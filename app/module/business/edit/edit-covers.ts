import { type Picture, Pictures, sendPicture } from '@/global/base/form/pictures'
import { readInteger, readList } from '@/global/request/values'
import { plural } from '@/global/language/language'
import { $http2 } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import { formScreen } from '@/global/ui/form/form-screen'

const readCovers = ({ aCoverPhotosEdit }: Reply): Picture[] =>
  readList(aCoverPhotosEdit).map(({ iCoverId: id, sPhotoUrl: src }) => ({ id, src }))

/** The form that adds and deletes the cover photos of a business page. */
export default formScreen(({ iBusinessId }) => {
  const covers = new Pictures({
    deleteRemoved: async aCoverIds =>
      aCoverIds.length ? $http2.post('vtbusinesspages/delete_cover', { aCoverIds, iBusinessId }) : {},
    // If the old covers can't be deleted, no new ones are uploaded, because the site allows only a certain number.
    deletesFirst: true,
    lacksTitles: true,
    loadPictures: async () => readCovers(await $http2.get('vtbusinesspages/detail', { iBusinessId }, { cache: false })),
    upload: src => sendPicture('vtbusinesspages/upload_cover', src, { iBusinessId }),
  })
  return {
    title: 'Update Cover Photos',
    load: { api: 'vtbusinesspages/detail', method: 'get', data: { iBusinessId } },
    fill: reply => {
      covers.showLoaded(readCovers(reply))
      return { covers }
    },
    fields: (_data, reply) => {
      const max = readInteger(reply.iMaxCover)
      return [
        {
          name: 'covers',
          label: ['%s', plural(max, 'You can add maximum %s cover photo', 'You can add maximum %s cover photos')],
          kind: 'pictures',
          inputProps: { max },
        },
      ]
    },
    pictures: 'covers',
  }
})
