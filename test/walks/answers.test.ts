import { expect, it } from 'vitest'
import { trackLoading, listScreens } from './all-screens.ts'
import { type Journey, openApp } from '../app.ts'

/*
 * Presses the buttons of every screen until a request changes something. Whatever the site answers to such a request, the
 * app must treat the change as done.
 */

/** How many browser pages work at the same time. */
const PAGES = 4

/** How many buttons are pressed one after another at most. Longer paths only lead in circles. */
const DEEPEST = 4

/** Possible responses to a successful change. */
const answers = [true, 1, 'ok', [], null, {}]

/** Here, a button signs the member out. The app then starts again, and this test would lose its page. */
const SIGNS_OUT = /^\/app\/settings(\/delete-account)?$/

declare global {
  interface Window {
    /** The requests since the screen was opened that change something, with their responses. */
    changes: string[]
    /** Returns the topmost dialog, or else the screen. */
    getTop: () => Element
    /** Returns the buttons of that dialog or screen. */
    getButtons: () => Button[]
  }
}

interface Button {
  name: string
  element: HTMLButtonElement
  /** The form that the button submits. */
  form?: HTMLFormElement | null
}

it('accepts any response to a successful change, and shows no blank rows or errors after it', async () => {
  const apps = await Promise.all(Array.from({ length: PAGES }, () => openApp({ at: '#/app/goal/welcomes' })))
  const [screens] = await Promise.all(apps.map(({ page }) => listScreens(page)))
  const addresses = screens!
    .filter(({ address, endsSession }) => !endsSession && !SIGNS_OUT.test(address))
    .map(({ address }) => address)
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
  const settle = trackLoading(page)
  await page.evaluate(defineHelpers)
  await page.evaluate(answerChanges, answers)
  const errors: string[] = []
  page.on('pageerror', error => errors.push(`throws: ${error.message}`))
  page.on('console', message => message.type() === 'error' && errors.push(`throws: ${message.text().split('\n')[0]}`))

  /**
   * Returns true if a button still has to be pressed. Buttons of the same name do the same on all screens, except for those
   * that submit a form or open the menu of an item.
   */
  const isNew = (address: string, { name, sends }: { name: string; sends: boolean }) => {
    const kind = /^(Actions|More)$/.test(name) ? address.split('/')[2] : ''
    const key = `${sends ? address : kind} ${name.replace(/\d+/g, '')}`
    return name === 'OK' || (!pressed.has(key) && !!pressed.add(key))
  }

  /** Presses the buttons of a screen, and those of the dialogs that they open, until a request changes something. */
  return async (address: string) => {
    const results: { path: string[]; made: string[]; found: string[] }[] = []
    const paths: string[][] = [[]]
    let isUnchanged = false
    for (let path; (path = paths.shift());) {
      if (!isUnchanged) {
        await page.evaluate(reopen, address)
        await settle()
      }
      errors.length = 0
      for (const name of path) {
        await page.evaluate(fillAndPress, name)
        await settle()
      }
      let seen = await page.evaluate(inspect, path.at(-1))
      // On a busy machine a form may take a moment to close.
      for (let looks = 0; seen.found.length && looks < 10; looks++) {
        await page.waitForTimeout(500)
        seen = await page.evaluate(inspect, path.at(-1))
      }
      const { hash, made, found, buttons, hasDialog } = seen
      isUnchanged = hash === address && !made.length && !hasDialog
      if (made.length) results.push({ path, made, found: [...found, ...errors] })
      else if (hash === address && path.length < DEEPEST)
        paths.push(...buttons.filter(button => isNew(address, button)).map(({ name }) => [...path, name]))
    }
    return results
  }
}

/** Runs in the page, as do all functions below. */
function defineHelpers() {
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
}

/**
 * Gives these answers, in turns, to all requests that change something. Such requests are recognised by their timeout, which
 * is longer than that of others.
 */
function answerChanges(answers: unknown[]) {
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
    // The request isn't sent, because its change could make other screens fail, for example a deletion. Only new teams are
    // created, because the next request adds a goal to the team.
    if (api === 'goal/addTeamGoal') await (await fetch(address, init)).text()
    const answer = JSON.stringify(answers[count++ % answers.length])
    window.changes.push(`${api} → ${answer}`)
    return new Response(answer)
  }
}

async function reopen(address: string) {
  const dialogs = document.querySelectorAll<HTMLIonModalElement>('ion-modal, ion-action-sheet, ion-alert, ion-toast')
  for (const dialog of dialogs) void dialog.dismiss()
  await window.router.push('/app/privacy')
  await window.router.push(address)
  window.changes = []
}

/** Fills in each field of the topmost dialog or screen, and presses one of its buttons. */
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

function inspect(pressed?: string) {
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
    // In a list, only the buttons of the first row count, because all rows have the same ones.
    buttons: buttons
      .filter(
        ({ name, element }) => !/^(|Back|Cancel|Close)$/.test(name) && !element.closest('footer, .list > li + li'),
      )
      .map(({ name, form }) => ({ name, sends: !!form })),
    hasDialog: !window.getTop().matches('.ion-page'),
    made: window.changes,
    found: [
      ...(isKept ? ['still has the sent text in its form'] : []),
      ...(`${hash}\n${screen.innerText}\n${said}`.match(/.*(\bundefined\b|\bNaN\b|\[object).*/g) ?? []),
      ...(said.join('\n').match(/.*(can ?not|could not|not done|try again).*/gi) ?? []),
      ...rows.map(({ outerHTML }) => `has a blank row ${outerHTML}`),
    ],
  }
}
