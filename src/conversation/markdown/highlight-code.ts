import type { ElementContent } from 'hast'
import { createListeners } from '#src/lib/listeners.ts'
import { type CodeLanguage, grammars } from './code-languages.ts'
import { codeColorClass } from './code-theme.ts'

const MAX_KEPT = 64

type Tokenizer = typeof import('./code-tokenizer.ts').tokenizeCode

const tokenizers = new Map<CodeLanguage, Tokenizer>()
const loads = new Map<CodeLanguage, Promise<void>>()
const loaded = createListeners()
/** Newest last, so that a message that is drawn again needn't be read again. */
const kept = new Map<string, readonly ElementContent[]>()

export const isCodeLanguageLoaded = (language: CodeLanguage): boolean => tokenizers.has(language)

export const onCodeLanguageLoaded = loaded.add

/** Ends when the language can be used, or can't be had for now. */
export function loadCodeLanguage(language: CodeLanguage): Promise<void> {
  if (tokenizers.has(language)) return Promise.resolve()
  const running = loads.get(language)
  if (running) return running
  const load = fetchLanguage(language)
    .catch(() => {}) // the next block in it tries again
    .finally(() => loads.delete(language))
  loads.set(language, load)
  return load
}

async function fetchLanguage(language: CodeLanguage) {
  const [{ addGrammar, tokenizeCode }, grammar] = await Promise.all([
    import('./code-tokenizer.ts'),
    grammars[language](),
  ])
  await addGrammar(language, grammar.default)
  tokenizers.set(language, tokenizeCode)
  loaded.tell()
}

/** The code in its colours, as what stands inside of a code element. The language must be loaded. */
export function highlightCode(code: string, language: CodeLanguage): readonly ElementContent[] {
  const key = `${language}\0${code}`
  const nodes = kept.get(key) ?? colored(code, language)
  kept.delete(key)
  const [oldest] = kept.size < MAX_KEPT ? [] : kept.keys()
  if (oldest !== undefined) kept.delete(oldest)
  kept.set(key, nodes)
  return nodes
}

function colored(code: string, language: CodeLanguage): readonly ElementContent[] {
  const nodes: ElementContent[] = []
  const addText = (value: string) => {
    const last = nodes.at(-1)
    if (last?.type === 'text') last.value += value
    else if (value) nodes.push({ type: 'text', value })
  }
  const lines = tokenizers.get(language)?.(code, language) ?? []
  for (const [index, tokens] of lines.entries()) {
    if (index > 0) addText('\n')
    for (const { content, color } of tokens) {
      const className = codeColorClass(color)
      if (!className) addText(content)
      else if (content) {
        const children = [{ type: 'text' as const, value: content }]
        nodes.push({ type: 'element', tagName: 'span', properties: { className: [className] }, children })
      }
    }
  }
  return nodes
}
