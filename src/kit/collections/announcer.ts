type Priority = 'polite' | 'assertive'

/** Long enough for screen readers to notice the empty region, so that they speak the same text again. */
const WRITE_DELAY_MS = 100
/** Long enough to be heard. Whoever reads the page from end to end later finds nothing old there. */
const HEARD_MS = 3000
const HIDDEN =
  'position:fixed;width:1px;height:1px;margin:-1px;padding:0;border:0;overflow:hidden;clip-path:inset(50%);white-space:nowrap'

const regions = { polite: new WeakMap<Document, HTMLElement>(), assertive: new WeakMap<Document, HTMLElement>() }
type Timers = { [priority in Priority]?: ReturnType<typeof setTimeout> }
const writes: Timers = {}
const ends: Timers = {}
/** What is told with the next polite text, or by itself. */
const news: string[] = []

/** Lets screen readers speak the text. Of several texts given in quick succession they speak the last. */
export function announce(
  text: string,
  { priority = 'polite', doc = document }: { readonly priority?: Priority; readonly doc?: Document } = {},
) {
  const region = text && regionOf(doc, priority)
  if (region) write(region, priority, text)
}

/** Lets screen readers speak what has happened. Nothing else takes its place: what comes together is spoken together. */
export function tell(text: string) {
  if (!text) return
  news.push(text)
  const region = writes.polite ? undefined : regionOf(document, 'polite')
  if (region) write(region, 'polite', '')
}

/** The texts one after the other, each as a sentence. */
export function joinSentences(texts: readonly string[]): string {
  const [first = '', ...others] = texts.filter(Boolean)
  return others.reduce((all, text) => all + (/[.!?…:。！？]$/.test(all) ? ' ' : '. ') + text, first)
}

/** Screen readers pay attention only to regions that were there before the text. */
export function prepareAnnouncers(doc: Document) {
  regionOf(doc, 'polite')
  regionOf(doc, 'assertive')
}

function write(region: HTMLElement, priority: Priority, text: string) {
  region.textContent = ''
  clearTimeout(writes[priority])
  clearTimeout(ends[priority])
  writes[priority] = setTimeout(() => {
    writes[priority] = undefined
    region.textContent = joinSentences([text, ...(priority === 'polite' ? news.splice(0) : [])])
    ends[priority] = setTimeout(() => (region.textContent = ''), HEARD_MS)
  }, WRITE_DELAY_MS)
}

function regionOf(doc: Document, priority: Priority): HTMLElement | undefined {
  const body: HTMLElement | null = doc.body
  if (!body) return undefined
  const known = regions[priority].get(doc)
  if (known?.isConnected) return known
  const region = doc.createElement('div')
  region.setAttribute('role', priority === 'polite' ? 'status' : 'alert')
  region.setAttribute('aria-live', priority)
  region.setAttribute('aria-atomic', 'true')
  region.setAttribute('data-ui-sdk-announcer', priority === 'polite' ? '' : 'assertive')
  region.style.cssText = HIDDEN
  body.append(region)
  regions[priority].set(doc, region)
  return region
}
