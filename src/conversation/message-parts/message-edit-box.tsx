import * as stylex from '@stylexjs/stylex'
import { useRef } from 'react'
import { Textarea } from '#design/fields/textarea.tsx'
import { dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import { useMountEffect } from '#src/lib/use-effects.ts'

type MessageEditBoxProps = {
  readonly text: string
  readonly maxLength: number
  readonly onType: (text: string) => void
  /** Gets the new text, or nothing when the person gave up. */
  readonly onDone: (text?: string) => void
}

/** Where a person changes what they wrote. */
export function MessageEditBox({ text, maxLength, onType, onDone }: MessageEditBoxProps) {
  const field = useRef<HTMLTextAreaElement>(null)
  useMountEffect(() => {
    // What opened it, such as a menu, gives the focus back first.
    const timer = setTimeout(() => {
      field.current?.focus()
      field.current?.setSelectionRange(text.length, text.length)
    })
    return () => clearTimeout(timer)
  })
  return (
    <Textarea
      ref={field}
      aria-label="Edit message"
      maxLength={maxLength}
      value={text}
      onValueChange={next => onType(next)}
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
