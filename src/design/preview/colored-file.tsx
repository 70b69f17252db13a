import { createElement, type ReactNode, useEffect, useState } from 'react'
import { askWorker } from '#src/lib/ask-worker.ts'
import type { ColoredNode, WrittenFile } from './highlight-file.ts'

/** A longer text would take long to draw. */
const MAX_LENGTH = 200_000
const MAX_WAIT_MS = 10_000

type ColoredFileProps = { readonly text: string; readonly language?: string; readonly maxLength?: number }

/** A file's text, in the colours of its language once these are known. It stays plain where that can't be done. */
export function ColoredFile({ text, language, maxLength = MAX_LENGTH }: ColoredFileProps) {
  const [colored, setColored] = useState<WrittenFile & { readonly nodes: readonly ColoredNode[] }>()
  useEffect(() => {
    if (language === undefined || text.length > maxLength) return undefined
    const file = { text, language }
    const unwanted = new AbortController()
    const worker = new Worker(new URL('./highlight-worker.ts', import.meta.url), { type: 'module' })
    const signal = AbortSignal.any([unwanted.signal, AbortSignal.timeout(MAX_WAIT_MS)])
    askWorker<readonly ColoredNode[] | undefined>(worker, file, signal).then(
      nodes => nodes && setColored({ ...file, nodes }),
      () => {}, // it stays plain
    )
    return () => unwanted.abort()
  }, [text, language, maxLength])
  return colored?.text === text && colored.language === language ? colored.nodes.map(drawn) : text
}

function drawn(node: ColoredNode, key: number): ReactNode {
  if (node.type === 'text') return node.value
  if (node.type !== 'element') return null
  const { className } = node.properties
  const props = { key, className: Array.isArray(className) ? className.join(' ') : undefined }
  return createElement(node.tagName, props, ...node.children.map(drawn))
}
