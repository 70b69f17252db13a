import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import '#design/sheets.css'
import { formatReference } from '#src/conversation/text/reference-links.ts'
import { setDraft } from '#src/host/drafts/drafts.ts'
import type { Mentionable } from '../message-view/view-composer.ts'
import { ChannelComposer } from './channel-composer.tsx'

const LETTERS = 20
const nothing = () => {}
const mentionables: readonly Mentionable[] = Array.from({ length: 50 }, (_, index) => ({
  id: `u${index}`,
  name: `Person ${index}`,
}))
const words = 'The quick brown fox jumps over the lazy dog. '
setDraft(
  'bench',
  mentionables.map(({ id = '', name }) => words + formatReference({ kind: 'person', id, label: name })).join(' '),
)

function show(element: ReactNode): HTMLElement {
  const host = document.body.appendChild(document.createElement('div'))
  host.style.cssText = 'height: 500px; position: relative; width: 700px'
  flushSync(() => createRoot(host).render(element))
  return host.querySelector<HTMLElement>('[contenteditable]') ?? host
}
const composer = show(
  <ChannelComposer
    ref={null}
    channelId="bench"
    name="general"
    mark="#"
    thread={false}
    maxLength={16_000}
    mentionables={mentionables}
    typers={[]}
    sendPending={false}
    sendCurrent={() => true}
    catchUpReading={false}
    onCancelReply={nothing}
    onEditLast={() => false}
    onSent={nothing}
    onType={nothing}
  />,
)
const plain = show(<div contentEditable suppressContentEditableWarning />)
plain.innerHTML = composer.innerHTML
plain.className = composer.className

/** Types, and waits after each letter for all that it has caused. */
async function type(editor: HTMLElement) {
  editor.focus()
  const text = Array.from(editor.childNodes).find(node => node instanceof Text && node.data.length > 10)
  if (text) getSelection()?.collapse(text, 5)
  for (let letter = 0; letter < LETTERS; letter++) {
    document.execCommand('insertText', false, 'x')
    await Promise.resolve()
    editor.getBoundingClientRect()
    await new Promise(resolve => setTimeout(resolve))
  }
}

export const benches = [
  {
    name: 'typing letters into a composer with 50 mentions',
    atMost: 3,
    run: () => type(composer),
    baseline: () => type(plain),
  },
]
