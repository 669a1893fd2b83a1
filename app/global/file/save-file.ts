import { Capacitor } from '@capacitor/core'
import { FileTransfer } from '@capacitor/file-transfer'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { Share } from '@capacitor/share'
import { $file } from './file'
import { transfer } from './transfer'
import { follow } from './transfer-progress'

/**
 * Downloads a file. A phone puts it into its documents, and then offers to open it or to send it to somebody. A browser
 * puts it where it puts all downloads.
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
  // The download needs a name without spaces and accents, which some phones would write in another way. The file gets
  // its own name afterwards. One that was cancelled may still be coming, so each has another.
  const unnamed = { path: `download-${Date.now()}`, directory: Directory.Cache }
  const { uri: path } = await Filesystem.getUri(unnamed)
  await transfer('Downloading %s%, please wait ...', ({ show }) =>
    follow(url, show, url => FileTransfer.downloadFile({ url, path, progress: true })),
  )
  const { path: from, directory } = unnamed
  const { uri } = await Filesystem.copy({ from, directory, to: name, toDirectory: Directory.Documents })
  await Filesystem.deleteFile(unnamed).catch(() => {})
  // The file is saved, even if the member cancels this.
  void Share.share({ files: [uri] }).catch(() => {})
}
