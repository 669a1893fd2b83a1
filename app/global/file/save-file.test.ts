import { Capacitor } from '@capacitor/core'
import { FileTransfer } from '@capacitor/file-transfer'
import { Filesystem } from '@capacitor/filesystem'
import { Share } from '@capacitor/share'
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { saveFile } from './save-file'

/** The files on the phone, by their addresses. */
let files: Record<string, string>

vi.mock('@capacitor/filesystem', () => {
  const uri = (folder: string, path: string) => `file:///${folder}/${encodeURIComponent(path)}`
  return {
    Directory: { Cache: 'cache', Documents: 'documents' },
    Filesystem: {
      readFile: async ({ path, directory }: any) => ({ data: btoa(files[uri(directory, path)]!) }),
      getUri: async ({ path, directory }: any) => ({ uri: uri(directory, path) }),
      copy: async ({ from, directory, to, toDirectory }: any) => {
        files[uri(toDirectory, to)] = files[uri(directory, from)]!
        return { uri: uri(toDirectory, to) }
      },
      stat: async ({ path, directory }: any) => {
        if (!(uri(directory, path) in files)) throw new Error('The file does not exist')
      },
      deleteFile: vi.fn(async ({ path, directory }: any) => void delete files[uri(directory, path)]),
    },
  }
})
vi.mock('@capacitor/file-transfer', () => ({
  FileTransfer: {
    addListener: async () => ({ remove: () => {} }),
    downloadFile: vi.fn(async ({ url, path }: any) => void (files[path] = `what ${url.split('#')[0]} holds`)),
  },
}))
vi.mock('@capacitor/share', () => ({ Share: { share: vi.fn(async () => {}) } }))

beforeEach(() => {
  files = {}
  const phone = vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true)
  onTestFinished(() => void phone.mockRestore())
})

it('puts a file among the documents of a phone, and offers to send it on', async () => {
  vi.mocked(Share.share).mockRejectedValueOnce(new Error('Share canceled'))
  await saveFile('https://x.org/5.pdf', 'Our plan.pdf')
  const place = 'file:///documents/Our%20plan.pdf'
  expect(files).toEqual({ [place]: 'what https://x.org/5.pdf holds' })
  expect(Share.share).toHaveBeenCalledWith({ files: [place] })
  expect(Filesystem.deleteFile).toHaveBeenCalled()
})

it('keeps earlier documents of the same name, which the member may have edited', async () => {
  const earlier = { 'file:///documents/Plan.pdf': 'edited', 'file:///documents/Plan%202.pdf': 'edited, too' }
  Object.assign(files, earlier)
  await saveFile('https://x.org/5.pdf', 'Plan.pdf')
  expect(files).toEqual({ ...earlier, 'file:///documents/Plan%203.pdf': 'what https://x.org/5.pdf holds' })
})

it("reports a failure if the page of a hotel's Wi-Fi comes instead of the file", async () => {
  vi.mocked(FileTransfer.downloadFile).mockImplementationOnce(async ({ path }) => {
    files[path] = '\n<!DOCTYPE html><h1>Welcome to our Wi-Fi</h1>'
    return {}
  })
  await expect(saveFile('https://x.org/5.pdf', 'Plan.pdf')).rejects.toMatchObject({ status: 200 })
  expect(files).toEqual({})
})

it('reports a failed download', async () => {
  vi.mocked(FileTransfer.downloadFile).mockRejectedValueOnce({ data: { httpStatus: 404 } })
  await expect(saveFile('https://x.org/5.pdf', 'Plan.pdf')).rejects.toMatchObject({ status: 404 })
  expect(files).toEqual({})
})
