import type { Element, ElementContent, Root } from 'hast'
import { createHighlighterCoreSync } from 'shiki/core'
import { createJavaScriptRegexEngine } from 'shiki/engine/javascript'
import { type CodeLanguage, grammars, languageOf, messageCodeLanguage } from './code-languages.ts'
import { codeColorClass, messageCodeTheme } from './code-theme.ts'
import { keepBlock } from './kept-blocks.ts'

// Only a worker may import this: others write the code, and a grammar can take hours for a few lines.

const MAX_CHARS = 24_000

const highlighter = createHighlighterCoreSync({
  themes: [messageCodeTheme],
  langs: [],
  engine: createJavaScriptRegexEngine({ forgiving: true }),
})
const loads = new Map<CodeLanguage, Promise<void>>()
const kept = new Map<string, readonly ElementContent[]>()

const isLoaded = (language: CodeLanguage) => highlighter.getLoadedLanguages().includes(language)

/** Ends when the language can be used, or can't be had for now. */
export function loadCodeLanguage(language: CodeLanguage): Promise<void> {
  if (isLoaded(language) || !Object.hasOwn(grammars, language)) return Promise.resolve()
  const load =
    loads.get(language) ??
    grammars[language]()
      .then(({ default: grammar }) => highlighter.loadLanguageSync(grammar))
      .catch(() => {}) // the next block in it tries again
      .finally(() => loads.delete(language))
  loads.set(language, load)
  return load
}

/** The code in its colours, as what stands inside of a code element. The language must be loaded. */
export function highlightCode(code: string, language: CodeLanguage): readonly ElementContent[] {
  const key = `${language}\0${code}`
  return keepBlock(kept, key, kept.get(key) ?? colored(code, language))
}

function colored(code: string, language: CodeLanguage): readonly ElementContent[] {
  const nodes: ElementContent[] = []
  const lines = highlighter.codeToTokensBase(code, { lang: language, theme: 'marrowind', tokenizeTimeLimit: 0 })
  for (const { content: value, color } of lines.flatMap((line, index) => (index > 0 ? [LINE_FEED, ...line] : line))) {
    const className = codeColorClass(color)
    const last = nodes.at(-1)
    if (!value) continue
    if (!className && last?.type === 'text') last.value += value
    else if (!className) nodes.push({ type: 'text', value })
    else
      nodes.push({
        type: 'element',
        tagName: 'span',
        properties: { className: [className] },
        children: [{ type: 'text', value }],
      })
  }
  return nodes
}

const LINE_FEED = { content: '\n', color: undefined }

/** Colours the blocks of code in a rendered message. One whose language isn't there yet stays plain until it is. */
export const highlightCodeBlocks =
  () =>
  (tree: Root | Element): void => {
    for (const child of tree.children) {
      if (child.type !== 'element') continue
      const [code] = child.children
      if (child.tagName !== 'pre') highlightCodeBlocks()(child)
      else if (code?.type === 'element' && code.tagName === 'code') highlightBlock(code)
    }
  }

function highlightBlock(code: Element) {
  const language = messageCodeLanguage(languageOf(code) ?? '')
  if (!language) return
  if (!isLoaded(language)) return void loadCodeLanguage(language)
  const text = textOf(code)
  if (text && text.length <= MAX_CHARS) code.children = [...highlightCode(text, language)]
}

const textOf = (node: ElementContent): string => {
  if (node.type === 'element') return node.children.map(textOf).join('')
  return node.type === 'text' ? node.value : ''
}
