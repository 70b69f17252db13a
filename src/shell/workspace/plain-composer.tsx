import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { TextareaRoot } from '#kit/text-entry/text-roots.tsx'
import { plainField } from '../frame/plain-field.ts'

/** Apart from the messages, which need not be drawn again at every key. */
export function PlainComposer({ label, onSend }: { readonly label: string; readonly onSend: (text: string) => void }) {
  const [text, setText] = useState('')

  function send() {
    if (text.trim()) onSend(text)
    setText('')
  }
  return (
    <TextareaRoot
      aria-label={label}
      placeholder={label}
      rows={1}
      autoResize
      value={text}
      onValueChange={setText}
      submitShortcut="enter"
      onSubmit={send}
      {...stylex.props(plainField, styles.composer)}
    />
  )
}

const styles = stylex.create({
  composer: { margin: spaceTokens.size4, marginBlockStart: 0, maxHeight: dimensionTokens.heightComposerMaximum },
})
