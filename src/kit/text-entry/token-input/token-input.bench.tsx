import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { tokensToHtml } from './token-html.ts'
import { TokenInputEditor, TokenInputRoot } from './token-input-parts.tsx'
import { normalizeTokenValue } from './token-value.ts'

const LETTERS = 40
const STYLE = { width: 600, whiteSpace: 'pre-wrap', overflowWrap: 'anywhere' } as const
/** 5,000 characters and 50 mentions. */
const value = normalizeTokenValue(
  Array.from({ length: 50 }, (_, index) => [
    'The quick brown fox jumps over the lazy dog. '.repeat(3).slice(0, 100),
    { type: 'mention', value: `u${index}`, label: `Person ${index}` },
  ]).flat(),
)

function show(editor: ReactNode): HTMLElement {
  const host = document.body.appendChild(document.createElement('div'))
  flushSync(() => createRoot(host).render(editor))
  return host.firstElementChild as HTMLElement
}
const kit = show(
  <TokenInputRoot defaultValue={value}>
    <TokenInputEditor style={STYLE} />
  </TokenInputRoot>,
)
const plain = show(
  <div contentEditable style={STYLE} dangerouslySetInnerHTML={{ __html: tokensToHtml(value, ({ type }) => type) }} />,
)

/** Types into the middle of the text, with the events and the layout that follow each letter. */
async function type(editor: HTMLElement) {
  editor.focus()
  const text = editor.childNodes[50]
  if (text) getSelection()?.collapse(text, 50)
  for (let letter = 0; letter < LETTERS; letter++) {
    document.execCommand('insertText', false, 'x')
    editor.getBoundingClientRect()
    await nextTask()
  }
}

function nextTask() {
  const { port1, port2 } = new MessageChannel()
  return new Promise(resolve => {
    port1.onmessage = () => {
      port1.close()
      resolve(undefined)
    }
    port2.postMessage(undefined)
  })
}

export const benches = [
  {
    name: 'typing letters into 5,000 characters with 50 mentions',
    atMost: 1.4,
    run: () => type(kit),
    baseline: () => type(plain),
  },
]
