import * as stylex from '@stylexjs/stylex'
import { useRef, useState } from 'react'
import { Textarea } from '#design/fields/textarea.tsx'
import { dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import { useMountEffect } from '#src/lib/use-effects.ts'

type MessageEditBoxProps = {
  readonly text: string
  readonly maxLength: number
  /** Keeps the text outside of the box, and gives it back as `text`. */
  readonly onType?: (text: string) => void
  /** Gets the new text, or nothing when the person gave up. */
  readonly onDone: (text?: string) => void
}

/** Where a person changes what they wrote. */
export function MessageEditBox({ text: given, maxLength, onType, onDone }: MessageEditBoxProps) {
  const [own, setOwn] = useState(given)
  const text = onType ? given : own
  const field = useRef<HTMLTextAreaElement>(null)
  useMountEffect(() => {
    // Where the text is kept, it may come back by scrolling, under somebody's hands.
    if (onType && document.activeElement !== document.body) return
    field.current?.focus({ preventScroll: true })
    field.current?.setSelectionRange(text.length, text.length)
  })
  return (
    <Textarea
      ref={field}
      aria-label="Edit message"
      data-agent-confirm="Changes your message"
      maxLength={maxLength}
      value={text}
      onValueChange={(next, { source }) => {
        setOwn(next)
        onType?.(next)
        if (source === 'agent' && next.trim()) onDone(next.trim()) // it has no Enter
      }}
      // The system's own menu checks the spelling and pastes.
      onContextMenu={event => event.stopPropagation()}
      onKeyDown={event => {
        if (event.nativeEvent.isComposing) return
        if (event.key === 'Escape') onDone()
        if (event.key !== 'Enter' || event.shiftKey) return
        event.preventDefault()
        onDone(text.trim())
      }}
      className={stylex.props(styles.field).className}
    />
  )
}

const styles = stylex.create({ field: { minHeight: dimensionTokens.heightLarge } })
