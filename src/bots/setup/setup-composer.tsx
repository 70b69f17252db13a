import * as stylex from '@stylexjs/stylex'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { AutoGrowTextarea } from '#src/conversation/composer/auto-grow-textarea.tsx'
import { ComposerForm, ComposerSendButton, ComposerStopButton } from '#src/conversation/composer/composer-frame.tsx'
import { writesTo } from '#src/host/arrival.ts'

type SetupComposerProps = {
  readonly place: string
  readonly text: string
  readonly onText: (text: string) => void
  readonly placeholder: string
  readonly busy: boolean
  readonly onSend: () => void
  readonly onStop: () => void
}

/** Tells the setup what is wanted. Enter begins a new line. */
export function SetupComposer({ place, text, onText, placeholder, busy, onSend, onStop }: SetupComposerProps) {
  const isReady = text.trim() !== ''
  return (
    <ComposerForm
      inline
      data-slot="composer"
      {...writesTo(place)}
      onSubmit={event => {
        event.preventDefault()
        onSend()
      }}
    >
      <div {...stylex.props(styles.row)}>
        <AutoGrowTextarea
          variant="plain"
          rows={1}
          aria-label="Message @Setup"
          placeholder={placeholder}
          value={text}
          onValueChange={onText}
        />
        {busy && !isReady ? (
          <ComposerStopButton onClick={onStop} />
        ) : (
          <ComposerSendButton ready={isReady} disabled={!isReady} data-agent-confirm="Sends this message as you" />
        )}
      </div>
    </ComposerForm>
  )
}

const styles = stylex.create({
  row: { alignItems: 'end', display: 'flex', gap: spaceTokens.size1, padding: spaceTokens.size1 },
})
