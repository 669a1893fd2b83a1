import { expect, it } from 'vitest'
import { listScreens, watchLoading } from './all-screens.ts'
import { type Journey, openApp } from '../app.ts'

/** So many pages go through the screens at once. */
const PAGES = 4

/** So many buttons are pressed one after another: more only leads in circles. */
const DEEPEST = 4

/** What the site may say to a change that it has made. */
const answers = [true, 1, 'ok', [], null, {}]

declare global {
  interface Window {
    /** The changes that the site was asked for since the screen has opened, each with its answer. */
    changes: string[]
    /** What lies on top, and its buttons. */
    getTop: () => Element
    getButtons: () => Button[]
  }
}

interface Button {
  name: string
  element: HTMLButtonElement
  /** That it sends. */
  form?: HTMLFormElement | null
}

it('takes a change for done, whatever the site answers, and shows nothing blank after it', async () => {
  const apps = await Promise.all(Array.from({ length: PAGES }, () => openApp({ at: '#/app/goal/welcomes' })))
  const [screens] = await Promise.all(apps.map(({ page }) => listScreens(page)))
  const addresses = screens!.filter(({ endsSession }) => !endsSession).map(({ address }) => address)
  const pressed = new Set<string>()
  const changes: string[] = []
  const faults: string[] = []
  await Promise.all(
    apps.map(async app => {
      const press = await startPressing(app, pressed)
      for (let address; (address = addresses.shift());) {
        for (const { path, made, found } of await press(address)) {
          changes.push(...made)
          faults.push(...found.map(fault => `${address}: ${path.join(', ')} (${made.join(', ')}) ${fault}`))
        }
      }
    }),
  )
  expect(faults.join('\n')).toBe('')
  expect(new Set(changes.map(change => change.split(' ')[0])).size).toBeGreaterThan(90)
})

async function startPressing({ page }: Journey, pressed: Set<string>) {
  const settle = watchLoading(page)
  await page.evaluate(prepare, answers)
  const errors: string[] = []
  page.on('pageerror', error => errors.push(`throws: ${error.message}`))
  page.on('console', message => message.type() === 'error' && errors.push(`throws: ${message.text().split('\n')[0]}`))

  /** Buttons of one name do the same everywhere. But each form is sent, and the menu of each kind of thing opened. */
  const isNew = (address: string, { name, sends }: { name: string; sends: boolean }) => {
    const kind = /^(Actions|More)$/.test(name) ? address.split('/')[2] : ''
    const key = `${sends ? address : kind} ${name.replace(/\d+/g, '')}`
    return name === 'OK' || (!pressed.has(key) && !!pressed.add(key))
  }

  /** Presses each button of a screen, and each of whatever opens, until something is changed. */
  return async (address: string) => {
    const results: { path: string[]; made: string[]; found: string[] }[] = []
    const paths: string[][] = [[]]
    let isAsItWas = false
    for (let path; (path = paths.shift());) {
      if (!isAsItWas) {
        await page.evaluate(openAnew, address)
        await settle()
      }
      errors.length = 0
      for (const name of path) {
        await page.evaluate(fillAndPress, name)
        await settle()
      }
      let seen = await page.evaluate(look, path.at(-1))
      // On a busy machine a form may take a moment to close.
      for (let looks = 0; seen.found.length && looks < 10; looks++) {
        await page.waitForTimeout(500)
        seen = await page.evaluate(look, path.at(-1))
      }
      const { hash, made, found, buttons, hasDialog } = seen
      isAsItWas = hash === address && !made.length && !hasDialog
      if (made.length) results.push({ path, made, found: [...found, ...errors] })
      else if (hash === address && path.length < DEEPEST)
        paths.push(...buttons.filter(button => isNew(address, button)).map(({ name }) => [...path, name]))
    }
    return results
  }
}

/** Runs in the page, as all below. The app gives a change longer to be answered than a load: so it can be told. */
function prepare(answers: unknown[]) {
  window.getTop = () => {
    const dialogs = [...document.querySelectorAll('ion-modal, ion-action-sheet, ion-alert')]
    return dialogs.findLast(dialog => dialog.checkVisibility()) ?? document.querySelector('.screen > .ion-page')!
  }
  window.getButtons = () =>
    [...window.getTop().querySelectorAll<HTMLButtonElement>('button, ion-toggle')]
      .filter(element => element.checkVisibility())
      .map(element => ({
        name: (element.ariaLabel || element.textContent!).trim().replace(/\s+/g, ' '),
        element,
        form: element.type === 'submit' ? element.form : undefined,
      }))

  const { fetch, setTimeout } = window
  let limit = 0
  let count = 0
  window.setTimeout = ((step: TimerHandler, time: number, ...rest: unknown[]) => {
    limit = time
    return setTimeout(step, time, ...rest)
  }) as typeof setTimeout
  window.fetch = async (address, init) => {
    const api = limit > 60_000 && new URL(String(address), location.href).searchParams.get('request')
    limit = 0
    if (!api) return fetch(address, init)
    // Nothing else is done, or it would be missing on other screens. But a new team must be there to get its goal.
    if (api === 'goal/addTeamGoal') await (await fetch(address, init)).text()
    const answer = JSON.stringify(answers[count++ % answers.length])
    window.changes.push(`${api} → ${answer}`)
    return new Response(answer)
  }
}

async function openAnew(address: string) {
  const dialogs = document.querySelectorAll<HTMLIonModalElement>('ion-modal, ion-action-sheet, ion-alert, ion-toast')
  for (const dialog of dialogs) void dialog.dismiss()
  await window.router.push('/app/privacy')
  await window.router.push(address)
  window.changes = []
}

/** Enters something in each field of what lies on top, and presses one of its buttons. */
async function fillAndPress(name: string) {
  const texts: Record<string, string> = { email: 'ana@example.com', password: 'secret-7', url: 'https://example.com' }
  const fields = 'textarea, [contenteditable], input:not([type=file], [type=range], [type=checkbox], [type=radio])'
  for (const field of window.getTop().querySelectorAll<HTMLInputElement>(fields)) {
    if (!field.checkVisibility() || field.disabled || field.readOnly) continue
    const kind = field.inputMode || field.type
    if (field.isContentEditable) field.textContent = 'Ana 7'
    else field.value ||= /num|decimal/.test(kind) ? '7' : (texts[kind] ?? 'Ana 7')
    for (const event of ['input', 'change']) field.dispatchEvent(new Event(event, { bubbles: true }))
  }
  await new Promise(done => requestAnimationFrame(done))
  window
    .getButtons()
    .find(button => button.name === name)
    ?.element.click()
}

function look(pressed?: string) {
  const screen = document.querySelector<HTMLElement>('.screen > .ion-page')!
  const buttons = window.getButtons()
  const sent = buttons.find(({ name }) => name === pressed)?.form
  const isKept = !!sent && [...sent.elements].some(field => 'value' in field && field.value === 'Ana 7')
  const hash = decodeURIComponent(location.hash.slice(1))
  const said = [...document.querySelectorAll<HTMLIonToastElement>('ion-alert, ion-toast')].map(({ message }) => message)
  const rows = [...screen.querySelectorAll('li')].filter(
    row => row.checkVisibility() && !row.textContent!.trim() && !row.querySelector('img, svg, input, textarea, button'),
  )
  return {
    hash,
    // The rows of a list do all the same.
    buttons: buttons
      .filter(
        ({ name, element }) => !/^(|Back|Cancel|Close)$/.test(name) && !element.closest('footer, .list > li + li'),
      )
      .map(({ name, form }) => ({ name, sends: !!form })),
    hasDialog: !window.getTop().matches('.ion-page'),
    made: window.changes,
    found: [
      ...(isKept ? ['would send the same once more'] : []),
      ...(`${hash}\n${screen.innerText}\n${said}`.match(/.*(\bundefined\b|\bNaN\b|\[object).*/g) ?? []),
      ...(said.join('\n').match(/.*(can ?not|could not|not done|try again).*/gi) ?? []),
      ...rows.map(({ outerHTML }) => `has a blank row ${outerHTML}`),
    ],
  }
}
