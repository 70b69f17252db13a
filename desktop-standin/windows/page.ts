import { randomUUID } from 'node:crypto'
import { type Chromium, chromium } from '../browser/chromium.ts'
import type { Session } from '../browser/devtools.ts'
import { EMPTY_PAGE } from '../browser/relay.ts'
import { openTarget } from '../browser/open-target.ts'
import { pageScripts } from '../page/page-scripts.ts'

/** What happens to a page. Addresses are those of the browser. */
export type PageEvents = {
  message: (text: string) => void
  starts: (url: string, isSameDocument: boolean) => void
  navigated: (document: string, url: string, failed: boolean) => void
  navigatedInPage: (url: string) => void
  loaded: () => void
  crashed: () => void
  closed: () => void
  /** The page itself wants to leave. */
  mayLeaveFor: (url: string) => boolean
}

export type Page = Session & {
  readonly browser: Chromium
  readonly id: string
  readonly windowId: number
  /** To the bridge's world. Nobody hears it there while the page changes. */
  post(text: string): void
}

/** Opens an empty window in the browser, whose pages will carry the bridge scripts. */
export async function openPage(bridges: readonly string[], args: readonly string[], events: PageEvents): Promise<Page> {
  const browser = await chromium()
  const targetId = await openTarget(browser)
  const { sessionId } = await browser.send('Target.attachToTarget', { targetId, flatten: true })
  const page = browser.page(sessionId)
  const { windowId } = await browser.send('Browser.getWindowForTarget', { targetId })

  const names = { post: `post-${randomUUID()}`, receive: `receive-${randomUUID()}` }
  const world = `bridge-${names.post}`
  const { inPage, inBridge } = pageScripts(names, bridges, args)
  let bridge: string | undefined

  page.on('Runtime.executionContextCreated', ({ context }) => {
    if (context.name === world && context.auxData?.frameId === targetId) bridge = context.uniqueId
  })
  page.on('Runtime.bindingCalled', ({ name, payload }) => name === names.post && events.message(payload))
  page.on('Page.frameStartedNavigating', ({ frameId, url, navigationType }) => {
    if (frameId === targetId) events.starts(url, /sameDocument/i.test(navigationType))
  })
  let begun = false // the empty page that a window opens with is none of the application's
  page.on('Page.frameNavigated', ({ frame }) => {
    if (frame.parentId || frame.url.startsWith(EMPTY_PAGE)) return
    begun = true
    events.navigated(
      frame.loaderId,
      frame.unreachableUrl ?? frame.url + (frame.urlFragment ?? ''),
      Boolean(frame.unreachableUrl),
    )
  })
  page.on('Page.navigatedWithinDocument', ({ frameId, url }) => frameId === targetId && events.navigatedInPage(url))
  page.on('Page.loadEventFired', () => begun && events.loaded())
  page.on('Page.javascriptDialogOpening', () => {
    page.send('Page.handleJavaScriptDialog', { accept: true }).catch(() => {}) // a test may have answered first
  })
  page.on('Inspector.targetCrashed', events.crashed)
  page.on('Target.detachedFromTarget', events.closed)
  void browser.ended.then(events.closed)

  let wanted: string | undefined
  page.on('Page.frameRequestedNavigation', ({ frameId, url }) => {
    if (frameId === targetId) wanted = url
  })
  page.on('Fetch.requestPaused', ({ requestId, frameId, request }) => {
    const leaves = frameId === targetId && wanted === request.url
    if (leaves) wanted = undefined
    if (!leaves || events.mayLeaveFor(request.url)) page.tell('Fetch.continueRequest', { requestId })
    else page.tell('Fetch.failRequest', { requestId, errorReason: 'Aborted' }) // the page stays as it was
  })

  // All must have reached the page's process: it is another one after the first navigation.
  await Promise.all([
    page.send('Page.enable'),
    page.send('Runtime.enable'),
    page.send('Inspector.enable'),
    page.send('Runtime.addBinding', { name: names.post, executionContextName: world }),
    page.send('Page.addScriptToEvaluateOnNewDocument', { source: inPage }),
    page.send('Page.addScriptToEvaluateOnNewDocument', { source: inBridge, worldName: world }),
    page.send('Fetch.enable', { patterns: [{ resourceType: 'Document' }] }),
  ])

  const hear = `function (text) { globalThis[${JSON.stringify(names.receive)}](text) }`
  const post = (text: string) => {
    const place = { functionDeclaration: hear, arguments: [{ value: text }], uniqueContextId: bridge }
    if (bridge) page.tell('Runtime.callFunctionOn', place)
  }
  return { ...page, browser, id: targetId, windowId, post }
}
