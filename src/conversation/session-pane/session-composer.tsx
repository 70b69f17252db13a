import * as stylex from '@stylexjs/stylex'
import { type KeyboardEvent, type ReactNode, useState } from 'react'
import { randomId } from '#core/random-id.ts'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import type { FileInputHandle } from '#src/forms/file-button.tsx'
import { parseThreadCommand, type SlashChoice, slashChoices } from '#src/places/projects/thread-commands.ts'
import { AutoGrowTextarea } from '../composer/auto-grow-textarea.tsx'
import { ComposerForm, ComposerSendButton, ComposerStopButton } from '../composer/composer-frame.tsx'
import { useComboboxMenu } from '../emoji/use-combobox-menu.ts'
import type { SessionPort } from '../session/session-port.ts'
import { composerReadiness, noAttachments, type SessionAttachments } from './session-attachments.ts'
import { SessionFileInput } from './session-file-input.tsx'
import { takePastedFiles } from './session-files.ts'
import { threadComposerWords } from './session-texts.ts'
import { SlashMenu } from './slash-menu.tsx'

export type SessionComposerProps = {
  readonly onSend: SessionPort['send']
  /** Asks beside the work. With it, a slash offers what else a message can begin. */
  readonly onSide?: (question: string) => unknown
  readonly onFork?: (words?: string) => unknown
  readonly onStop?: () => void
  /** A message of the session didn't go through. */
  readonly failed?: boolean
  /** Stands before the text. It gets what opens the file picker. */
  readonly leading?: (openFiles: () => void) => ReactNode
  readonly attach?: SessionAttachments
  readonly canAttach?: boolean
}

/** Writes into a thread's session. */
export function SessionComposer(props: SessionComposerProps) {
  const { onSide, onStop, failed = false, leading, attach = noAttachments, canAttach = false } = props
  const [text, setText] = useState('')
  const [picker, setPicker] = useState<FileInputHandle | null>(null)
  const submit = useSubmit(props, text, setText)
  const { sendable, ready } = composerReadiness(text, attach)

  const choices = onSide ? slashChoices(text) : []
  const slash = useComboboxMenu(choices.length > 0, null)
  const pick = ({ fill }: SlashChoice) => setText(fill)

  const onKeyDown = (event: KeyboardEvent) => {
    const { key, shiftKey, nativeEvent } = event
    if (nativeEvent.isComposing) return
    const isTaken = choices.length > 0 && (slash.key(key) || key === 'Escape')
    if (isTaken) event.preventDefault()
    if (isTaken && key === 'Escape') {
      event.stopPropagation()
      setText('')
    }
    if (isTaken || key !== 'Enter' || shiftKey) return
    event.preventDefault()
    void submit()
  }
  return (
    <ComposerForm
      inline
      data-slot="composer"
      className={form}
      onSubmit={event => {
        event.preventDefault()
        void submit()
      }}
    >
      {choices.length > 0 && <SlashMenu choices={choices} menu={slash.menu} onPick={pick} />}
      {attach.chips}
      <div {...stylex.props(styles.row)}>
        {leading?.(() => picker?.open())}
        <AutoGrowTextarea
          variant="plain"
          rows={1}
          aria-label={threadComposerWords.boxLabel}
          placeholder={threadComposerWords.boxLabel}
          aria-invalid={failed || undefined}
          {...(choices.length > 0 && slash.field)}
          value={text}
          onChange={event => setText(event.currentTarget.value)}
          onKeyDown={onKeyDown}
          onPaste={event => takePastedFiles(event, canAttach, attach.add)}
        />
        {onStop && !sendable ? (
          <ComposerStopButton onClick={onStop} />
        ) : (
          <ComposerSendButton ready={ready} disabled={!ready} />
        )}
      </div>
      {canAttach && <SessionFileInput pickerRef={setPicker} add={attach.add} />}
    </ComposerForm>
  )
}

/** Sends what is written. When that fails, the text comes back unless there is a new one. */
function useSubmit(
  { onSend, onSide, onFork, attach = noAttachments }: SessionComposerProps,
  text: string,
  setText: (change: (current: string) => string) => void,
) {
  const [messageId, setMessageId] = useState(randomId)
  const sendMessage = async () => {
    const finish = attach.take()
    try {
      await onSend(text, messageId, attach.files)
    } catch (error) {
      finish(false)
      throw error
    }
    finish(true)
  }
  return async () => {
    if (!composerReadiness(text, attach).ready) return
    const command = parseThreadCommand(text)
    setText(() => '')
    setMessageId(randomId())
    try {
      // These take only words: files wait for the next message.
      if (command.kind === 'side' && onSide) await onSide(command.question)
      else if (command.kind === 'fork' && onFork) await onFork(command.words)
      else await sendMessage()
    } catch {
      setText(current => current || text) // the row says that it failed
    }
  }
}

const styles = stylex.create({
  form: { position: 'relative' },
  row: { alignItems: 'end', display: 'flex', gap: spaceTokens.size1, padding: spaceTokens.size1 },
})
const { className: form } = stylex.props(styles.form)
