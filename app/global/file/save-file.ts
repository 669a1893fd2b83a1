import { Capacitor } from '@capacitor/core'
import { FileTransfer } from '@capacitor/file-transfer'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { Share } from '@capacitor/share'
import { $file } from './file'
import { runTransfer } from './transfer'
import { runWithProgress } from './transfer-progress'

/**
 * Downloads a file for the member. A phone saves it in its documents, and then offers to open it or to send it to
 * somebody. A browser treats it like any download.
 */
export async function saveFile(url: string, name: string): Promise<void> {
  if (Capacitor.isNativePlatform()) return saveOnPhone(url, name)
  const link = document.createElement('a')
  link.href = URL.createObjectURL(await $file.download(url))
  link.download = name
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}

async function saveOnPhone(url: string, name: string): Promise<void> {
  // Downloads the file under a temporary name, and gives it its own name afterwards, because some phones change spaces and
  // accents in the name of a download. No two downloads have the same name, because a cancelled one may still be writing.
  const temporary = { path: `download-${Date.now()}`, directory: Directory.Cache }
  const { uri: path } = await Filesystem.getUri(temporary)
  await runTransfer('Downloading %s%, please wait ...', ({ show }) =>
    runWithProgress(url, show, markedUrl => FileTransfer.downloadFile({ url: markedUrl, path, progress: true })),
  )
  const documents = { to: name, toDirectory: Directory.Documents }
  const saved = await Filesystem.copy({ ...documents, from: temporary.path, directory: temporary.directory })
  await Filesystem.deleteFile(temporary).catch(() => {})
  // The file is already saved, even if the member cancels this.
  void Share.share({ files: [saved.uri] }).catch(() => {})
}
