import { common, createLowlight } from 'lowlight'
import { createElement, type ReactNode } from 'react'

/** Longer texts would hold up the page. */
const MAX_LENGTH = 200_000
const lowlight = createLowlight(common)

/** The text in the colours of its language, or as it is where that can't be done. */
export function highlightFile(text: string, language: string | undefined, maxLength = MAX_LENGTH): ReactNode {
  if (language === undefined || text.length > maxLength || !lowlight.registered(language)) return text
  try {
    return lowlight.highlight(language, text).children.map((node, index) => drawn(node, `hl-${index}`))
  } catch {
    return text
  }
}

type Node = ReturnType<typeof lowlight.highlight>['children'][number]

function drawn(node: Node, key: string): ReactNode {
  if (node.type === 'text') return node.value
  if (node.type !== 'element') return null
  const { className } = node.properties
  const props = { key, className: Array.isArray(className) ? className.join(' ') : undefined }
  return createElement(node.tagName, props, ...node.children.map((child, index) => drawn(child, `${key}-${index}`)))
}
