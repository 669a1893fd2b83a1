import { reactive } from 'vue'
import type { Values } from '@/global/base/form/form-settings'
import { type Id, isSameId, readList, readText } from '@/global/request/values'
import { type English, t } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import { $http2 } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import { sendFile } from '@/global/file/upload'
import { type Upload, uploadAll } from '@/global/file/upload-all'
import { hasMarkup, plainLines, toTypedText, unescapeHTML } from '@/global/text/markup'
import { formScreen } from '@/global/ui/form/form-screen'
import type { Song } from '@/module/music/player/player'
import { type Kind, kinds } from '../tune'
import EntryPicker from './entry-picker.vue'
import type { EntryKind } from './entry-search'
import SongList from './song-list.vue'

const genres: EntryKind = { idField: 'iGenreId', api: 'vtmusic/fetch_genre' }
const artists: EntryKind = {
  idField: 'iArtistId',
  api: 'vtmusic/fetch_artist',
  query: { field: 'id,title', isAdmin: 1 },
}

/** The length of a text without its markup, which comes from the editor on the website. */
const countCharacters = (text?: string) => (hasMarkup(text) ? plainLines(text) : toTypedText(text)).length

/** Makes the `validate` of a field. */
const maxLength = (max: number, says: English) => (text?: string) => countCharacters(text) > max && says

/** The songs without those that the member has removed in the form. */
const getKeptSongs = ({ sSongs, sSongDeleted }: Values) =>
  readList<Song>(sSongs).filter(({ iSongId }) => !sSongDeleted.some((id: Id) => isSameId(id, iSongId)))

/** The ids of the removed songs, without those that were already deleted on another device. */
const getSongsToDelete = ({ sSongs, sSongDeleted }: Values): Id[] =>
  sSongDeleted.filter((id: Id) => readList<Song>(sSongs).some(({ iSongId }) => isSameId(id, iSongId)))

/** A new picture: the form's field with its path, and the number by which the site tells the photo from the cover. */
type NewPicture = Upload & { field: string; code: number }

/**
 * Saves the form with its new pictures. The site takes only one picture per request, so each one goes along with the whole
 * form. After a failure, the next save sends only the missing pictures.
 */
async function saveWithPictures(api: string, form: Values): Promise<Reply> {
  const songs = form.sSongs && { sSongs: getKeptSongs(form), sSongDeleted: getSongsToDelete(form) }
  const values = { ...form, ...songs }
  // In spite of its name, `isAvatarUpload` is the code of the picture that comes with the form, or 0 without a picture.
  const encodeForm = (pictureCode: number) => ({ encoded: JSON.stringify({ ...values, isAvatarUpload: pictureCode }) })
  const bothPictures: NewPicture[] = [
    { field: 'photoPath', code: 1 },
    { field: 'coverPath', code: 2 },
  ]
  const pictures = bothPictures.filter(({ field }) => form[field])
  if (!pictures.length) return $http2.post(api, encodeForm(0))

  let lastReply: Reply = {}
  const error = await uploadAll(pictures, async ({ field, code }) => {
    lastReply = await sendFile(api, form[field], encodeForm(code))
    form[field] = null
  })
  if (error) throw error
  return lastReply
}

/** The form that edits an album, a song or a playlist. */
export default formScreen(({ kind, id }: { kind: Kind; id: string }) => {
  const { texts, idField } = kinds[kind]
  /** The values of the form. `saveWithPictures` removes the pictures that it has sent. */
  const data: Values = reactive({})
  /** Called before the form is sent. Each `EntryPicker` puts a function in here, which adds what is typed in its text box. */
  const addTypedNames = new Set<() => Promise<void>>()
  const api = `vtmusic/${kind}_edit`

  return {
    title: texts.edit,
    load: { api: `vtmusic/${kind}_form_edit`, data: { [idField]: id }, replyNeeds: 'aItem' },
    data,
    fill: ({ aItem }) => ({
      [idField]: aItem[idField],
      sTitle: unescapeHTML(aItem.sTitle),
      sDescription: readText(aItem.sDescription),
      auth_view: aItem.sViewPrivacy,
      auth_comment: aItem.sCommentPrivacy,
      sGenres: readList(aItem.aGenres),
      ...(kind !== 'playlist' && { sArtists: readList(aItem.aArtists) }),
      ...(kind !== 'song' && { sSongs: aItem.aSongs, sSongDeleted: [] }),
    }),
    fields: (values, { viewOptions, commentOptions }) => [
      {
        name: 'sTitle',
        label: 'Title',
        placeholder: 'Title',
        validate: maxLength(128, 'Please enter Title no more than 128 characters.'),
      },
      {
        name: 'sDescription',
        label: 'Description',
        placeholder: 'Description',
        kind: 'markup',
        validate: maxLength(300, 'Please enter Description no more than 300 characters.'),
      },
      { name: 'sGenres', label: 'Genres', kind: EntryPicker, inputProps: { kind: genres, addTypedNames, max: 3 } },
      {
        name: 'sArtists',
        label: 'Artists',
        kind: EntryPicker,
        inputProps: { kind: artists, addTypedNames },
        show: kind !== 'playlist',
      },
      { name: 'auth_view', label: 'Privacy', options: viewOptions, isPrivacy: true },
      { name: 'auth_comment', label: 'Comment Privacy', options: commentOptions, isPrivacy: true },
      { name: 'photoPath', label: 'Photo', kind: 'picture', half: true },
      { name: 'coverPath', label: 'Cover', kind: 'picture', half: true },
      // Lists the songs that are kept. The value is the ids of those that were removed.
      {
        name: 'sSongDeleted',
        label: 'Music in Album',
        kind: SongList,
        inputProps: { songs: getKeptSongs(values) },
        show: getKeptSongs(values).length,
      },
    ],
    api,
    beforeSending: () => Promise.all([...addTypedNames].map(addName => addName())),
    sendOptions: {
      request: () => saveWithPictures(api, data),
      toast: reply => reply.message || t(texts.edited),
    },
    next: reply => toAddress(`vtmusic_${kind}`, reply[idField] || id),
  }
})
