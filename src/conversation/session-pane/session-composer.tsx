import * as stylex from '@stylexjs/stylex'
import { type KeyboardEvent, type ReactNode, useState } from 'react'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import type { FileInputHandle } from '#src/forms/file-button.tsx'
import { parseThreadCommand, type SlashChoice, slashChoices } from '#src/places/projects/thread-commands.ts'
import { AutoGrowTextarea } from '../composer/auto-grow-textarea.tsx'
import { ComposerForm, ComposerSendButton, ComposerStopButton } from '../composer/composer-frame.tsx'
import { useComboboxMenu } from '../emoji/use-combobox-menu.ts'
import type { SessionItem } from '../session/session-items.ts'
import type { SessionPort } from '../session/session-port.ts'
import { composerReadiness, noAttachments, sendWithFiles, type SessionAttachments } from './session-attachments.ts'
import { SessionFileInput } from './session-file-input.tsx'
import { takePastedFiles } from './session-files.ts'
import { threadComposerWords } from './session-texts.ts'
import { SlashMenu } from './slash-menu.tsx'
import { useSessionText } from './use-session-text.ts'

export type SessionComposerProps = {
  /** Names the session, and so what was written into it and not sent. */
  readonly place: string
  readonly items: readonly SessionItem[]
  readonly onSend: SessionPort['send']
  /** Asks beside the work, and answers whether that worked. With it, a slash offers what else a message can begin. */
  readonly onSide?: (question: string) => Promise<boolean>
  readonly onFork?: (words?: string) => Promise<boolean>
  readonly onStop?: () => void
  /** Stands before the text. It gets what opens the file picker. */
  readonly leading?: (openFiles: () => void) => ReactNode
  readonly attach?: SessionAttachments
  readonly canAttach?: boolean
}

/** Writes into a thread's session. */
export function SessionComposer(props: SessionComposerProps) {
  const { place, items, onSide, onStop, leading, attach = noAttachments, canAttach = false } = props
  const { field, text, setText, hasFailed, submit: submitText } = useSessionText(place, items)
  const [picker, setPicker] = useState<FileInputHandle | null>(null)
  const { sendable, ready } = composerReadiness(text, attach)
  const submit = async () => {
    if (ready) await submitText((words, messageId) => sendText(words, messageId, props))
  }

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
      {...stylex.props(styles.form)}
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
          ref={field}
          variant="plain"
          rows={1}
          aria-label={threadComposerWords.boxLabel}
          placeholder={threadComposerWords.boxLabel}
          aria-invalid={hasFailed || undefined}
          {...(choices.length > 0 && slash.field)}
          value={text}
          onChange={event => setText(event.currentTarget.value)}
          onKeyDown={onKeyDown}
          onPaste={event => takePastedFiles(event, canAttach, attach.add)}
        />
        {onStop && !sendable ? (
          <ComposerStopButton onClick={onStop} />
        ) : (
          <ComposerSendButton ready={ready} disabled={!ready} data-agent-confirm="Sends this message as you" />
        )}
      </div>
      {canAttach && <SessionFileInput pickerRef={setPicker} add={attach.add} />}
    </ComposerForm>
  )
}

type SentText = Pick<SessionComposerProps, 'onSend' | 'onSide' | 'onFork' | 'attach'>

/** Sends a message, or begins what it asks for. Throws when that fails. */
async function sendText(text: string, messageId: string, props: SentText) {
  const { onSend, onSide, onFork, attach = noAttachments } = props
  const command = parseThreadCommand(text)
  // These take only words: files wait for the next message.
  const begin =
    command.kind === 'side' && onSide
      ? onSide(command.question)
      : command.kind === 'fork' && onFork
        ? onFork(command.words)
        : undefined
  if (begin) {
    if (!(await begin)) throw new Error('It didn’t begin.')
    return
  }
  await sendWithFiles(attach, files => onSend(text, messageId, files))
}

const styles = stylex.create({
  form: { position: 'relative' },
  row: { alignItems: 'end', display: 'flex', gap: spaceTokens.size1, padding: spaceTokens.size1 },
})
