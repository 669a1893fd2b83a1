import { Capacitor } from '@capacitor/core'
import { FileTransfer } from '@capacitor/file-transfer'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { Share } from '@capacitor/share'
import { $file } from '@/global/request/file'
import { transfer } from '@/global/request/transfer'
import { follow } from './transfer-progress'

/**
 * Takes a file from the web onto the device: into the documents of the phone, which then offers to open it or send it on,
 * or wherever a browser puts what it downloads.
 */
export async function saveFile(url: string, name: string): Promise<void> {
  if (Capacitor.isNativePlatform()) return saveOnPhone(url, name)
  const link = document.createElement('a')
  link.href = URL.createObjectURL(await $file.download(url))
  link.download = name
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}

// Under a plain name first: the transfer takes addresses, in which a space or an accent stands for itself or not,
// depending on the phone.
const unnamed = { path: 'download', directory: Directory.Cache }

async function saveOnPhone(url: string, name: string): Promise<void> {
  const { uri: path } = await Filesystem.getUri(unnamed)
  await transfer('Downloading %s%, please wait ...', ({ show }) =>
    follow(show, () => FileTransfer.downloadFile({ url, path, progress: true })),
  )
  const { path: from, directory } = unnamed
  const { uri } = await Filesystem.copy({ from, directory, to: name, toDirectory: Directory.Documents })
  await Filesystem.deleteFile(unnamed).catch(() => {})
  // It's saved, whether it's sent on or not.
  void Share.share({ files: [uri] }).catch(() => {})
}
