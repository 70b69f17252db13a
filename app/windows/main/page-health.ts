import type { WebContents } from 'electron'

/** A page that is still there so long after its load holds. */
const HEALTHY_AFTER_MS = 3_000
const MOST_RELOADS = 3
/** Linux kills a page to get its memory back. */
const CRASHES = ['crashed', 'oom', ...(process.platform === 'linux' ? ['killed'] : [])]
const RELOADS_WITHIN_MS = 60_000
/** Something else was loaded before this was there. */
const ABORTED = -3
/** Scripts that fail leave a page that has loaded, and shows nothing. */
const IS_BLANK = `document.getElementById('root')?.childElementCount === 0`

export type PageBundle = {
  markRendererHealthy(): void
  /** True when the pages go back to the shipped ones. */
  reportRendererCrash(): boolean
}

/** Brings a crashed page back, and tells which pages hold. Gives the function that ends this. */
export function watchPageHealth(contents: WebContents, bundle: PageBundle): () => void {
  let timer: NodeJS.Timeout | undefined
  let hasFailed = false
  let reloads: number[] = []
  const stopTimer = () => {
    clearTimeout(timer)
    timer = undefined
  }
  const judge = async () => {
    const own = timer
    const isBlank = await contents.executeJavaScript(IS_BLANK)
    if (timer !== own) return
    if (!isBlank) bundle.markRendererHealthy()
    else if (bundle.reportRendererCrash()) contents.reload()
  }

  contents.on('did-start-navigation', ({ isMainFrame, isSameDocument }) => {
    if (!isMainFrame || isSameDocument) return
    stopTimer() // it was for the page before, which may come from another bundle
    hasFailed = false
  })
  contents.on('did-finish-load', () => {
    stopTimer()
    if (hasFailed) return // what has loaded tells the person of the failure
    timer = setTimeout(() => void judge().catch(() => {}), HEALTHY_AFTER_MS) // a page that is gone tells nothing
  })
  contents.on('did-fail-load', (_event, code, _description, _url, isMainFrame) => {
    if (!isMainFrame || code === ABORTED) return
    stopTimer()
    hasFailed = true
    if (bundle.reportRendererCrash()) contents.reload()
  })
  contents.on('render-process-gone', (_event, { reason }) => {
    stopTimer()
    if (!CRASHES.includes(reason)) return
    bundle.reportRendererCrash()
    const now = performance.now()
    reloads = reloads.filter(time => now - time < RELOADS_WITHIN_MS)
    if (reloads.length === MOST_RELOADS) return // reloading doesn't help: the person decides
    reloads.push(now)
    contents.reload()
  })
  return stopTimer
}
