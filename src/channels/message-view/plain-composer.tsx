import * as stylex from '@stylexjs/stylex'
import { useImperativeHandle, useRef, useState } from 'react'
import { toastFailure } from '#src/backend/backend.ts'
import { ComposerDock } from '#src/conversation/composer/composer-dock.tsx'
import { ComposerOlderNotice, ComposerReplyBar } from '#src/conversation/composer/composer-notices.tsx'
import { surfaceStyles } from '#design/styles/surface-styles.ts'
import { cornerTokens, dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import { TextareaRoot } from '#kit/text-entry/text-roots.tsx'
import type { ViewComposerProps } from './view-composer.ts'

/** A field for plain words. */
export function PlainComposer(props: ViewComposerProps) {
  const { ref, name, mark, thread, composerLabel, onSend, onType, onSent, activeReply, onCancelReply } = props
  const [text, setText] = useState('')
  const field = useRef<HTMLTextAreaElement>(null)
  const label = composerLabel ?? (thread ? 'Reply in thread' : `Message ${mark}${name}`)

  const send = async (words: string) => {
    if (!words.trim() || !onSend) return
    onSent()
    await toastFailure(onSend(words.trim(), [], activeReply?.id, undefined), "Couldn't send.")
    onCancelReply()
  }
  useImperativeHandle(ref, () => ({
    focus: () => field.current?.focus(),
    attach() {},
    begin(words) {
      setText(words)
      field.current?.focus()
    },
    say: words => void send(words),
  }))
  return (
    <ComposerDock>
      <ComposerOlderNotice open={props.onJumpToPresent !== undefined} onJump={props.onJumpToPresent} />
      <ComposerReplyBar name={activeReply?.author.name} onCancel={onCancelReply} />
      <TextareaRoot
        ref={field}
        aria-label={label}
        placeholder={label}
        rows={1}
        autoResize
        value={text}
        onValueChange={next => {
          setText(next)
          if (next) onType?.()
        }}
        submitShortcut="enter"
        onSubmit={() => {
          void send(text)
          setText('')
        }}
        {...stylex.props(typography.conversation, surfaceStyles.popup, styles.field)}
      />
    </ComposerDock>
  )
}

const styles = stylex.create({
  field: {
    borderRadius: cornerTokens.cornerLarge,
    maxHeight: dimensionTokens.heightComposerMaximum,
    padding: spaceTokens.size3,
    resize: 'none',
  },
})
