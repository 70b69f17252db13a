import type { Element, ElementContent, Root } from 'hast'
import { useSyncExternalStore } from 'react'
import { type CodeLanguage, messageCodeLanguage } from './code-languages.ts'
import { highlightCode, isCodeLanguageLoaded, loadCodeLanguage, onCodeLanguageLoaded } from './highlight-code.ts'

const MAX_LENGTH = 24_000

/** Colours the blocks of code in a rendered message. One whose language isn't there yet stays plain until it is. */
export const highlightCodeBlocks = () => (tree: Root) => {
  for (const child of tree.children) if (child.type === 'element') highlightIn(child)
}

function highlightIn(element: Element) {
  const [code] = element.children
  if (element.tagName !== 'pre' || !isElement(code) || code.tagName !== 'code') {
    element.children.filter(isElement).forEach(highlightIn)
    return
  }
  const language = languageOf(code)
  if (!language) return
  if (!isCodeLanguageLoaded(language)) return void loadCodeLanguage(language)
  const text = textOf(code)
  if (text && text.length <= MAX_LENGTH) code.children = [...highlightCode(text, language)]
}

const isElement = (node: ElementContent | undefined): node is Element => node?.type === 'element'

function languageOf({ properties }: Element): CodeLanguage | undefined {
  const names = Array.isArray(properties.className) ? properties.className.map(String) : []
  const name = names.find(each => each.startsWith('language-'))
  return messageCodeLanguage(name?.slice('language-'.length) ?? '')
}

const textOf = (node: ElementContent): string => {
  if (node.type === 'text') return node.value
  return node.type === 'element' ? node.children.map(textOf).join('') : ''
}

/** Names those languages of a text's blocks that are loaded: it changes when the text can be drawn in more colours. */
export function useLoadedCodeLanguages(text: string): string {
  return useSyncExternalStore(onCodeLanguageLoaded, () => loadedLanguagesIn(text))
}

function loadedLanguagesIn(text: string): string {
  if (!text.includes('```') && !text.includes('~~~')) return ''
  const words = Array.from(text.matchAll(/(?:`{3,}|~{3,})[ \t]*([\w-]+)/g), ([, word = '']) =>
    messageCodeLanguage(word),
  )
  return words.filter(language => language && isCodeLanguageLoaded(language)).join(' ')
}
