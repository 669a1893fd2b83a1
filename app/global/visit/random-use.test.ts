import { effectScope, nextTick, reactive } from 'vue'
import { beforeEach, expect, it } from 'vitest'
import { mockDialogs } from '../../../site/testing'
import { startSession } from '@/global/session/session'
import { forgetSession } from '@/global/visit/end-session'
import { confirmDiscard, keepEntered } from './entered'
import { trackPickedPhoto } from './picks'
import { visits } from './while-open'

beforeEach(() => void mockDialogs())

/** Returns a function for random numbers below a limit. The same seed leads to the same numbers. */
function useRandom(seed: number) {
  let state = seed * 7919
  return (limit: number) => {
    state = (state + 0x6d2b79f5) | 0
    const mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    return ((mixed ^ (mixed >>> 14)) >>> 0) % limit
  }
}

/**
 * Opens, fills, sends and leaves a form in a random order. The form adds new posts, or edits the same post again and again.
 * Each text is a new word. Returns the words that the site doesn't have and that the member hasn't discarded, and those that
 * forms at the same address show after that.
 */
async function useForms(seed: number, isEdit: boolean) {
  const getRandom = useRandom(seed)
  forgetSession()
  localStorage.clear()
  startSession({ token: 'sample-token', iUserId: 1 })
  const steps: string[] = []
  const unsaved = new Set<string>()
  const forget = (words: string[]) => words.forEach(word => unsaved.delete(word))
  let open: ReturnType<typeof openForm> | undefined
  const sent: ReturnType<typeof openForm>[] = []
  const picks: (() => void)[] = []
  /** What the site has of the post that is being edited. */
  let post = { words: [] as string[], photo: '' }

  const show = (address: string) => {
    location.hash = address
    visits.value = [visits.value[0]! + 1]
  }
  function openForm() {
    show(`#/post/${seed}`)
    const form = reactive({ ...post, isSending: false, isSaved: false, isPicking: false })
    const scope = effectScope()
    const { markSaved } = scope.run(() =>
      keepEntered({
        name: 'post',
        read: () => [form.words, form.photo],
        write: ([words, photo]) => Object.assign(form, { words, photo }),
        isOnItsWay: () => form.isSending,
        isEdit: () => isEdit,
      }),
    )!
    markSaved()
    const close = () => {
      scope.stop()
      open = undefined
      show('#/list')
    }
    return { form, markSaved, close, getAll: () => [...form.words, form.photo].filter(Boolean) }
  }
  const addWord = (start = isEdit ? '' : 'blob:') => {
    const word = `${start}${unsaved.size}-${steps.length}`
    unsaved.add(word)
    return word
  }
  const canWrite = () => !!open && !open.form.isSending && !open.form.isSaved
  // The site gets the changes of the same post one after another.
  const takeSent = () => sent.splice(isEdit ? 0 : getRandom(sent.length), 1)[0]!
  const discard = (words: string[]) => forget(words.filter(word => !sent.some(({ getAll }) => getAll().includes(word))))

  const actions: Record<string, [canRun: () => boolean, run: () => unknown]> = {
    open: [() => !open, () => (open = openForm())],
    write: [canWrite, () => void (open!.form.words = [...open!.form.words, addWord()])],
    pick: [
      () => canWrite() && !open!.form.photo && !open!.form.isPicking,
      () => {
        const { form } = open!
        const photo = addWord('blob:')
        form.isPicking = true
        const picked = trackPickedPhoto(new Promise<void>(done => picks.push(done)))
        void picked.then(() => Object.assign(form, { photo, isPicking: false }))
      },
    ],
    load: [
      () => picks.length > 0,
      async () => {
        picks.pop()!()
        for (let i = 0; i < 3; i++) await new Promise(done => setTimeout(done))
      },
    ],
    send: [
      () => canWrite() && !open!.form.isPicking && open!.getAll().length > 0,
      () => {
        open!.form.isSending = true
        sent.push(open!)
      },
    ],
    refuse: [() => sent.length > 0, () => void (takeSent().form.isSending = false)],
    accept: [
      () => sent.length > 0,
      () => {
        const { form, markSaved, getAll } = takeSent()
        forget(getAll())
        if (isEdit) post = { words: [...form.words], photo: form.photo }
        markSaved()
        Object.assign(form, { isSending: false, isSaved: true })
      },
    ],
    follow: [() => !!open && !open.form.isSaved, () => open!.close()],
    back: [
      () => !!open && !open.form.isPicking,
      async () => {
        if (canWrite()) discard(open!.getAll())
        await confirmDiscard()
        open!.close()
      },
    ],
  }
  async function run(name: string) {
    await actions[name]![1]()
    steps.push(name)
    for (let i = 0; i < 3; i++) await nextTick()
  }
  while (steps.length < 14) {
    const names = Object.keys(actions).filter(name => actions[name]![0]())
    await run(names[getRandom(names.length)]!)
  }
  while (picks.length) await run('load')
  while (sent.length) await run('refuse')
  if (open) await run(open.form.isSaved ? 'back' : 'follow')
  const expected = [...unsaved].sort()
  const found: string[] = []
  for (;;) {
    await run('open')
    const shown = open!.getAll().filter(word => ![...post.words, post.photo].includes(word))
    found.push(...shown)
    await run('back')
    if (!shown.length) return { steps, expected, found: found.sort() }
  }
}

it.each([
  ['new posts', false],
  ['changes of a post', true],
])(
  'keeps exactly the %s that were neither saved nor discarded, in whatever order forms are used',
  async (_, isEdit) => {
    for (let seed = 1; seed <= 200; seed++) {
      const { steps, expected, found } = await useForms(seed, isEdit)
      expect(found, `${seed}: ${steps.join()}`).toEqual(expected)
    }
  },
)
