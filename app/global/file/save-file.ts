import { Capacitor } from '@capacitor/core'
import { FileTransfer } from '@capacitor/file-transfer'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { Share } from '@capacitor/share'
import { HttpError, isWebPage } from '@/global/request/reply'
import { $file } from './file'
import { runTransfer } from './transfer'
import { runWithProgress } from './transfer-progress'

/** The length of the beginning that `checkStart` gets. */
const START_BYTES = 300

/**
 * Downloads a file for the member. A phone saves it in its documents, and then offers to open it or to send it to
 * somebody. A browser treats it like any download.
 */
export async function saveFile(url: string, name: string): Promise<void> {
  if (Capacitor.isNativePlatform()) return saveOnPhone(url, name)
  const content = await $file.download(url)
  checkStart(await content.slice(0, START_BYTES).text(), name)
  const link = document.createElement('a')
  link.href = URL.createObjectURL(content)
  link.download = name
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}

/** Throws if this isn't the beginning of the file, for example because a Wi-Fi waits for the member to sign in. */
function checkStart(start: string, name: string): void {
  const isPageExpected = /\.html?$/i.test(name)
  if (!start || (isWebPage(start) && !isPageExpected)) throw new HttpError(200, start)
}

/**
 * Returns a name that none of the phone's documents has, such as "Plan 2.pdf". The member may have edited the document with
 * the old name. And if the app was installed anew since, Android doesn't let it replace that document.
 */
async function findFreeName(name: string): Promise<string> {
  const isTaken = (path: string) =>
    Filesystem.stat({ path, directory: Directory.Documents }).then(
      () => true,
      () => false,
    )
  let freeName = name
  // Puts the number before the file extension, if there is one.
  for (let i = 2; await isTaken(freeName); i++) freeName = name.replace(/(\.\w+)?$/, ` ${i}$1`)
  return freeName
}

async function saveOnPhone(url: string, name: string): Promise<void> {
  // Downloads the file under a temporary name, and gives it its own name afterwards, because some phones change spaces and
  // accents in the name of a download. No two downloads have the same name, because a cancelled one may still be writing.
  const temporary = { path: `download-${Date.now()}`, directory: Directory.Cache }
  const { uri: path } = await Filesystem.getUri(temporary)
  await runTransfer('Downloading %s%, please wait ...', ({ show }) =>
    runWithProgress(url, show, markedUrl => FileTransfer.downloadFile({ url: markedUrl, path, progress: true })),
  )
  try {
    // Without an `encoding`, the plug-in returns the bytes as base64.
    const { data } = await Filesystem.readFile({ ...temporary, length: START_BYTES })
    checkStart(atob(String(data)), name)
    const documents = { to: await findFreeName(name), toDirectory: Directory.Documents }
    const saved = await Filesystem.copy({ ...documents, from: temporary.path, directory: temporary.directory })
    // The file is already saved, even if the member cancels this.
    void Share.share({ files: [saved.uri] }).catch(() => {})
  } finally {
    await Filesystem.deleteFile(temporary).catch(() => {})
  }
}
