import type { CDPSession, Page } from 'playwright-core'
import { preview } from 'vite'
import { sitePlugin } from '../site/server.ts'
import { postsOf, serializePost } from '../site/content/posts.ts'
import { Site } from '../site/site.ts'
import { launchBrowser, startMeasuringScripts } from './app.ts'

/*
 * Measures how fast the app is on a phone that is some years old: `npm run bench`. Prints the medians of several runs, for
 * which the processor is slowed down.
 */
const RUNS = 5
const SLOWDOWN = 4

const median = (values: number[]) => [...values].sort((a, b) => a - b)[values.length >> 1]!

/** The browser's record of a frame that it has shown or dropped. */
interface TraceEvent {
  args?: { frame_reporter?: { state: string; scroll_state: string; has_missing_content: boolean } }
}

const site = new Site()
const server = await preview({
  configFile: false,
  logLevel: 'error',
  plugins: [sitePlugin(site)],
  build: { outDir: process.env.APP_DIST || 'dist' },
  preview: { port: 0, host: '127.0.0.1' },
})
const { port } = server.httpServer.address() as { port: number }
const origin = `http://127.0.0.1:${port}`
const browser = await launchBrowser()

/** Runs a measurement on a new phone, on which the sample member is signed in and nothing is cached. */
async function withPhone<T>(run: (page: Page, tools: CDPSession) => Promise<T>): Promise<T> {
  const { sPassword: _, ...viewer } = site.members[0]!
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    isMobile: true,
    hasTouch: true,
    storageState: {
      cookies: [],
      origins: [
        {
          origin,
          localStorage: [
            { name: 'token', value: 'sample-token' },
            { name: 'viewer', value: JSON.stringify(viewer) },
          ],
        },
      ],
    },
  })
  const page = await context.newPage()
  const tools = await context.newCDPSession(page)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  await tools.send('Performance.enable')
  try {
    return await run(page, tools)
  } finally {
    await context.close()
  }
}

async function readMetric(tools: CDPSession, name: string): Promise<number> {
  const { metrics } = await tools.send('Performance.getMetrics')
  return metrics.find(metric => metric.name === name)!.value
}

/** Returns how long a screen takes to show its first row, in milliseconds. */
async function timeFirstRow(page: Page, address: string, rowSelector: string): Promise<number> {
  await page.addInitScript(selector => {
    const look = () => {
      if (document.querySelector(selector)) performance.mark('rows')
      else requestAnimationFrame(look)
    }
    look()
  }, rowSelector)
  await page.goto(`${origin}/${address}`, { waitUntil: 'commit' })
  await page.waitForFunction(() => performance.getEntriesByName('rows').length)
  return page.evaluate(() => performance.getEntriesByName('rows')[0]!.startTime)
}

const measurePlannerStart = () =>
  withPhone(async (page, tools) => {
    const weigh = startMeasuringScripts(page)
    const time = await timeFirstRow(page, '#/app/goals', '.swipe-row')
    const script = await readMetric(tools, 'ScriptDuration')
    return {
      'compressed script until the rows show, kB': (await weigh()).sum,
      'time until the rows show, ms': time,
      'script time until then, ms': script * 1000,
    }
  })

const measureFeedStart = () =>
  withPhone(async page => ({
    'time until the first posts show, ms': await timeFirstRow(page, '#/app/newsfeed', 'article'),
  }))

/** Scrolls quickly through a long list, and measures how smoothly it moves. */
async function measureFastScrolling(page: Page, tools: CDPSession, listName: string) {
  await page.waitForTimeout(1000)
  await page.evaluate(() => {
    const look = () => {
      performance.mark('drawing')
      requestAnimationFrame(look)
    }
    look()
  })
  await browser.startTracing(page, { categories: ['cc', 'benchmark'] })
  await tools.send('Input.synthesizeScrollGesture', { x: 195, y: 600, yDistance: -20_000, speed: 4000 })
  const { traceEvents }: { traceEvents: TraceEvent[] } = JSON.parse((await browser.stopTracing()).toString())
  const frames = traceEvents.flatMap(({ args }) => args?.frame_reporter ?? [])
  const moving = frames.filter(frame => frame.scroll_state !== 'SCROLL_NONE')
  const dropped = moving.filter(frame => frame.state === 'STATE_DROPPED' || frame.has_missing_content)
  const times = await page.evaluate(() => performance.getEntriesByName('drawing').map(drawing => drawing.startTime))
  const distance = await page.locator('ion-content').evaluate(async (content: HTMLIonContentElement) => {
    return (await content.getScrollElement()).scrollTop
  })
  return {
    [`frames dropped while ${listName} scroll, %`]: (100 * dropped.length) / moving.length,
    [`time between two drawings while ${listName} scroll, ms`]: median(
      times.slice(1).map((time, i) => time - times[i]!),
    ),
    // If this is less than 20,000 px, the list has stopped during the swipe until more rows were rendered.
    [`distance that ${listName} scrolled, of 20,000 px`]: distance,
  }
}

async function openPlanner(page: Page, count: number) {
  const row = { sType: 'goal_todo', sTypeTitle: 'To-do', iTimeStamp: 1_700_000_000 }
  site.next('goal/topGoalFetch', {
    reply: Array.from({ length: count }, (_, i) => ({ ...row, iId: i + 1, sTitle: `Thing ${i + 1}` })),
  })
  await page.goto(`${origin}/#/app/goals`)
  await page.getByText('Thing 9', { exact: true }).waitFor()
}

const measurePlannerScrolling = () =>
  withPhone(async (page, tools) => {
    await openPlanner(page, 1000)
    return {
      ...(await measureFastScrolling(page, tools, '1000 rows')),
      ...(await measureNavigation(page, '1000 rows', 1000)),
    }
  })

/** Measures the time from a tap on a row until the row changes. */
const measureTap = () =>
  withPhone(async page => {
    await openPlanner(page, 2000)
    await renderRows(page, 2000)
    const row = page.getByText('Thing 1000', { exact: true })
    await row.scrollIntoViewIfNeeded()
    await page.waitForTimeout(1000)
    const time = page.evaluate(async () => {
      const nextFrame = () => new Promise(done => requestAnimationFrame(done))
      const { timeStamp } = await new Promise<Event>(done => addEventListener('click', done, true))
      await nextFrame()
      await nextFrame()
      return performance.now() - timeStamp
    })
    await row.tap()
    return { 'time until a tap shows among 2000 rows, ms': await time }
  })

/** Measures how long the list of all friends takes to open. */
const measureFriendList = () =>
  withPhone(async page => {
    const friend = (_: unknown, i: number) => ({ type: 'user', id: i + 1, label: `Friend ${i + 1}` })
    site.next('feed/group_privacies', { reply: Array.from({ length: 3000 }, friend) })
    await page.goto(`${origin}/#/app/feed/add/default`)
    const chooser = page.getByRole('button', { name: 'Who can view this feed?' })
    await chooser.waitFor()
    await page.waitForTimeout(1000)
    const time = await chooser.evaluate(async (button: HTMLElement) => {
      const nextFrame = () => new Promise(done => requestAnimationFrame(done))
      const start = performance.now()
      button.click()
      while (!document.querySelector('ion-modal [type=checkbox]')) await nextFrame()
      await nextFrame()
      await nextFrame()
      return performance.now() - start
    })
    return { 'time until 3000 friends show, ms': time }
  })

const measureFeedScrolling = () =>
  withPhone(async (page, tools) => {
    const posts = postsOf(site).filter(post => !post.shares)
    site.next('feed/fetch', {
      reply: Array.from({ length: 300 }, (_, i) => ({
        ...serializePost(site, posts[i % posts.length]!),
        iActionId: 9000 - i,
        sContent: `Post ${i + 1} <img src="/picture/post-${i + 1}.svg" />`,
      })),
    })
    await page.goto(`${origin}/#/app/newsfeed`)
    await page.getByText('Post 2', { exact: true }).waitFor()
    return {
      ...(await measureFastScrolling(page, tools, '300 posts')),
      ...(await measureNavigation(page, '300 posts', 300)),
    }
  })

async function renderRows(page: Page, count: number) {
  await page.locator('ion-content').evaluate(async (content: HTMLIonContentElement, count) => {
    const scroller = await content.getScrollElement()
    while (content.querySelectorAll('.list > li').length < count) {
      scroller.scrollTop = scroller.scrollHeight
      await new Promise(done => setTimeout(done, 50))
    }
  }, count)
}

/** Leaves a fully rendered list and comes back, twice. Measures the time from each tap until the next screen shows. */
async function measureNavigation(page: Page, listName: string, count: number) {
  await renderRows(page, count)
  const timeNavigation = (isBack: boolean) =>
    page.evaluate(async isBack => {
      const nextFrame = () => new Promise(done => requestAnimationFrame(done))
      const back = '[aria-label^="Back"]'
      const start = performance.now()
      if (isBack) document.querySelector<HTMLElement>(back)!.click()
      else location.hash = '#/app/privacy'
      while (!document.querySelector(isBack ? '.list > li' : back)) await nextFrame()
      // The first of these calls returns just before the browser paints the screen, and the second one after that.
      await nextFrame()
      await nextFrame()
      return performance.now() - start
    }, isBack)
  const times: number[] = []
  for (const isBack of [false, true, false, true]) {
    await page.waitForTimeout(1000)
    times.push(await timeNavigation(isBack))
  }
  return {
    [`time to leave ${listName}, ms`]: Math.max(times[0]!, times[2]!),
    [`time back to ${listName}, ms`]: Math.max(times[1]!, times[3]!),
  }
}

const measureMemoryLeaks = () =>
  withPhone(async (page, tools) => {
    await tools.send('Emulation.setCPUThrottlingRate', { rate: 1 })
    await page.goto(`${origin}/#/app/goals`)
    const measureVisits = async (times: number) => {
      for (let i = 0; i < times; i++) {
        await page.evaluate(() => void (location.hash = '#/app/goal/7'))
        await page.getByText('Run a half marathon in spring').first().waitFor()
        await page.evaluate(() => void (location.hash = '#/app/goals'))
        await page.getByText('Weekly Planner').first().waitFor()
        await page.locator('.swipe-row').first().waitFor()
      }
      await tools.send('HeapProfiler.collectGarbage')
      return { heap: await readMetric(tools, 'JSHeapUsedSize'), nodes: await readMetric(tools, 'Nodes') }
    }
    const before = await measureVisits(50)
    const after = await measureVisits(100)
    return {
      'memory kept by 100 visits, kB': (after.heap - before.heap) / 1000,
      'elements kept by 100 visits': after.nodes - before.nodes,
    }
  })

/** Repeats a measurement, and prints the median of each of its figures. */
async function printMedians(run: () => Promise<Record<string, number>>) {
  const results: Record<string, number>[] = []
  for (let i = 0; i < RUNS; i++) results.push(await run())
  for (const name of Object.keys(results[0]!)) {
    const figure = median(results.map(result => result[name]!))
    console.log(figure.toFixed(1).padStart(9), name)
  }
}

// If one measurement fails, the others still run.
for (const run of [
  measurePlannerStart,
  measureFeedStart,
  measurePlannerScrolling,
  measureFeedScrolling,
  measureTap,
  measureFriendList,
  measureMemoryLeaks,
]) {
  await printMedians(run).catch(error => {
    console.error(error)
    process.exitCode = 1
  })
}
await browser.close()
await server.close()
