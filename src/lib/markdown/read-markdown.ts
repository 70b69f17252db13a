import type { Root } from 'mdast'
import { fromMarkdown, type Options } from 'mdast-util-from-markdown'
import { gfmFromMarkdown } from 'mdast-util-gfm'
import { cjkFriendlyExtension } from 'micromark-extension-cjk-friendly'
import { gfm } from 'micromark-extension-gfm'
import type { Construct, Extension } from 'micromark-util-types'

/** Twice what an ordinary message of 20,000 characters takes on a busy computer. */
const MAX_READING_MS = 400
/** Of all texts that come together. Then only what is read at once gets its looks, until it is drawn again. */
const MAX_TOGETHER_MS = 1000
const MIN_READING_MS = 20
/** Within so long a page has answered somebody, and more may be read. */
const BREATH_MS = 100
/** Read quickly whatever it says. On a busy computer only the clock says otherwise. */
const SHORT_CHARS = 500
/** Of one paragraph: its marks are compared with each other. */
const MAX_EVENTS = 6000
const MAX_KNOWN = 100

class TakesTooLong extends Error {}

/** When the text under way has taken too long. */
let readUntil = 0
let together = { ms: 0, until: 0 }
/** Newest first. What begins like one of them, such as a text that is still being written, is as slow. */
let slowTexts: readonly string[] = []

/** Reads what others wrote. A text that would hold up the window is one plain paragraph. */
export function readMarkdown(text: string, { extensions, mdastExtensions }: Options = {}): Root {
  if (!slowTexts.some(slow => text.startsWith(slow))) {
    const start = performance.now()
    const before = start - together.until < BREATH_MS ? together.ms : 0
    const left = Math.min(MAX_READING_MS, Math.max(MIN_READING_MS, MAX_TOGETHER_MS - before))
    const limit = text.length > SHORT_CHARS ? left : Infinity
    readUntil = start + limit
    try {
      return fromMarkdown(text, {
        extensions: [...(extensions ?? []), cjkFriendlyExtension(), timely],
        mdastExtensions,
      })
    } catch (error) {
      if (!(error instanceof TakesTooLong)) throw error
      if (limit === MAX_READING_MS) slowTexts = [text, ...slowTexts.slice(0, MAX_KNOWN - 1)]
    } finally {
      const until = performance.now()
      together = { ms: before + until - start, until }
    }
  }
  return { type: 'root', children: [{ type: 'paragraph', children: [{ type: 'text', value: text }] }] }
}

/** Reads a message with all that its renderer knows, such as tables and bare addresses. */
export const readMessage = (text: string): Root =>
  readMarkdown(text, { extensions: [gfm()], mdastExtensions: [gfmFromMarkdown()] })

type Renderer = { parser?: (text: string, file: never) => unknown; readonly data: () => object }
type Plugged = {
  readonly micromarkExtensions?: Options['extensions']
  readonly fromMarkdownExtensions?: Options['mdastExtensions']
}

/** Has a renderer read as `readMarkdown` does. */
export function remarkInTime(this: Renderer) {
  const { micromarkExtensions: extensions, fromMarkdownExtensions: mdastExtensions }: Plugged = this.data()
  this.parser = text => readMarkdown(text, { extensions, mdastExtensions })
}

/** Looks at the clock between a parser's steps. */
const clock = (maxEvents = Infinity): Construct => ({
  tokenize(_effects, _ok, nok) {
    checkTime()
    if (this.events.length > maxEvents) throw new TakesTooLong()
    return nok
  },
  resolveAll(events) {
    checkTime()
    return events
  },
})

const inText = clock(MAX_EVENTS)
const timely: Extension = {
  document: { null: clock() },
  text: { null: inText, ...Object.fromEntries(Array.from('*_~', mark => [mark.charCodeAt(0), inText])) },
  insideSpan: { null: [inText] },
}

function checkTime() {
  if (performance.now() > readUntil) throw new TakesTooLong()
}
