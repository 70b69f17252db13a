import { createHighlighterCoreSync, type LanguageRegistration } from 'shiki/core'
import { createJavaScriptRegexEngine, defaultJavaScriptRegexConstructor } from 'shiki/engine/javascript'
import { messageCodeTheme } from './code-theme.ts'

const patterns = new Map<string, RegExp | Error>()
const highlighter = createHighlighterCoreSync({
  themes: [messageCodeTheme],
  langs: [],
  engine: createJavaScriptRegexEngine({ forgiving: true, cache: patterns }),
})

/** Half a frame. */
const SLICE_MS = 8
const MAX_WAIT_MS = 100

const SAMPLE = [
  'export const a: string = f(`b ${1}`, "c") // d',
  'def f(a): return {"b": [1, 2]} # c',
  '<a b="c">d</a>',
]

/**
 * Makes a language ready. The first use of a grammar translates and compiles hundreds of patterns, which would hold up
 * the page for half a second, so it is done in small pieces while nobody needs the page.
 */
export async function addGrammar(language: string, grammar: LanguageRegistration[]) {
  let pauseAt = 0
  for (const pattern of patternsOf(grammar)) {
    if (performance.now() >= pauseAt) {
      await whenIdle()
      pauseAt = performance.now() + SLICE_MS
    }
    if (!patterns.has(pattern)) patterns.set(pattern, translated(pattern))
  }
  highlighter.loadLanguageSync(grammar)
  for (const line of SAMPLE) {
    await whenIdle()
    tokenizeCode(line, language)
  }
}

/** Without the time limit: a piece that stopped half-way would be kept without its colours. */
export const tokenizeCode = (code: string, language: string) =>
  highlighter.codeToTokensBase(code, { lang: language, theme: 'marrowind', tokenizeTimeLimit: 0 })

/** A page that is never idle gets its colours too, only later. */
const whenIdle = () => new Promise(resolve => requestIdleCallback(resolve, { timeout: MAX_WAIT_MS }))

function translated(pattern: string): RegExp | Error {
  try {
    return defaultJavaScriptRegexConstructor(pattern)
  } catch (error) {
    return error instanceof Error ? error : new Error(String(error)) // left out, as the engine does itself
  }
}

function* patternsOf(grammar: unknown): Generator<string> {
  if (typeof grammar !== 'object' || grammar === null) return
  for (const [key, value] of Object.entries(grammar)) {
    if (typeof value !== 'string') yield* patternsOf(value)
    else if (key === 'match' || key === 'begin' || key === 'end' || key === 'while') yield value
  }
}
