import * as stylex from '@stylexjs/stylex'
import { Textarea } from '#design/fields/textarea.tsx'
import { dimensionTokens } from '#design/tokens/tokens.stylex.ts'

type MessageEditBoxProps = {
  readonly text: string
  readonly maxLength: number
  readonly onType: (text: string) => void
  /** Gets the new text, or nothing when the person gave up. */
  readonly onDone: (text?: string) => void
}

/** Where a person changes what they wrote. */
export function MessageEditBox({ text, maxLength, onType, onDone }: MessageEditBoxProps) {
  return (
    <Textarea
      aria-label="Edit message"
      maxLength={maxLength}
      value={text}
      onValueChange={(next, { source }) => {
        onType(next)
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
