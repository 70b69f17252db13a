import * as stylex from '@stylexjs/stylex'
import { type KeyboardEvent, type RefObject, useState } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { AutoGrowTextarea } from '#src/conversation/composer/auto-grow-textarea.tsx'
import {
  ComposerBar,
  ComposerForm,
  ComposerSendButton,
  ComposerStopButton,
  ComposerToolButton,
} from '#src/conversation/composer/composer-frame.tsx'
import { composerTexts } from '#src/conversation/composer/composer-texts.ts'
import { EmojiPicker } from '#src/conversation/emoji/emoji-picker.tsx'
import { GifPopover } from '#src/conversation/gifs/gif-popover.tsx'
import type { GifItem } from '#src/conversation/gifs/gif-provider.ts'
import { gifSearch } from '#src/conversation/gifs/gif-search.ts'
import { hasGifs } from '#src/conversation/gifs/gif-settings.ts'
import { composerReadiness, type SessionAttachments } from '#src/conversation/session-pane/session-attachments.ts'
import { SessionFileInput } from '#src/conversation/session-pane/session-file-input.tsx'
import { takePastedFiles } from '#src/conversation/session-pane/session-files.ts'
import type { FileInputHandle } from '#src/forms/file-button.tsx'

type ProjectComposerProps = {
  readonly field: RefObject<HTMLTextAreaElement | null>
  readonly text: string
  readonly setText: (text: string) => void
  /** The text is there again because it didn't go through. */
  readonly failed: boolean
  /** The coordinator is at work. */
  readonly working: boolean
  readonly attach: SessionAttachments
  readonly onSubmit: () => void
  readonly onSendGif: (gif: GifItem) => void
  readonly onStop: () => void
}

/** Where the project's chat is written. */
export function ProjectComposer(props: ProjectComposerProps) {
  const { field, text, setText, failed, working, attach, onSubmit, onSendGif, onStop } = props
  const [picker, setPicker] = useState<FileInputHandle | null>(null)
  const { sendable, ready } = composerReadiness(text, attach)
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return
    event.preventDefault()
    onSubmit()
  }
  return (
    <ComposerForm
      inline
      data-slot="composer"
      onSubmit={event => {
        event.preventDefault()
        onSubmit()
      }}
    >
      {attach.chips}
      <div {...stylex.props(styles.row)}>
        <AutoGrowTextarea
          ref={field}
          variant="plain"
          rows={1}
          aria-label={composerTexts.projectComposer}
          placeholder={composerTexts.projectComposer}
          aria-invalid={failed || undefined}
          value={text}
          onChange={event => setText(event.currentTarget.value)}
          onKeyDown={onKeyDown}
          onPaste={event => takePastedFiles(event, true, attach.add)}
        />
      </div>
      <ComposerBar {...stylex.props(styles.tools)}>
        <ComposerToolButton aria-label="Attach files" title="Attach files" onClick={() => picker?.open()}>
          <MwIcon name="plus" />
        </ComposerToolButton>
        {hasGifs && (
          <GifPopover
            search={gifSearch()}
            returnFocus={false}
            onPick={(_, gif) => {
              onSendGif(gif)
              field.current?.focus()
            }}
          >
            <ComposerToolButton aria-label="Add a GIF" title="Add a GIF">
              <MwIcon name="gif" />
            </ComposerToolButton>
          </GifPopover>
        )}
        <EmojiPicker
          quick={false}
          returnFocus={false}
          onPick={emoji => {
            setText(text + emoji)
            field.current?.focus()
          }}
        >
          <ComposerToolButton aria-label="Add an emoji" title="Add an emoji">
            <MwIcon name="emoji" />
          </ComposerToolButton>
        </EmojiPicker>
        <div {...stylex.props(styles.end)}>
          {working && !sendable ? (
            <ComposerStopButton onClick={onStop} />
          ) : (
            <ComposerSendButton ready={ready} disabled={!ready} data-agent-confirm="Sends this message as you" />
          )}
        </div>
      </ComposerBar>
      <SessionFileInput pickerRef={setPicker} add={attach.add} />
    </ComposerForm>
  )
}

const styles = stylex.create({
  row: { display: 'flex', paddingBlockStart: spaceTokens.size1, paddingInline: spaceTokens.size1 },
  tools: { padding: spaceTokens.size1 },
  end: { marginInlineStart: 'auto' },
})
