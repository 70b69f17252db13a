import * as stylex from '@stylexjs/stylex'
import { useRef, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { Field, MwFieldError } from '#design/fields/field.tsx'
import { InputGroup, MwInputGroupAddon, MwInputGroupInput } from '#design/fields/input-group.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { failureMessage } from '#src/backend/failure-message.ts'
import { BAD_EMOJI_NAME, isEmojiName, MAX_EMOJI_NAME_CHARS } from './emoji-name.ts'

export type EmojiRowProps = {
  readonly emoji: { readonly id: string; readonly name: string; readonly url: string }
  /** Fails with a sentence for the person. */
  readonly onRename: (id: string, name: string) => Promise<unknown>
  readonly onRemove: (id: string, name: string) => unknown
}

/** One emoji, with its name to change in place. */
export function EmojiRow({ emoji: { id, name, url }, onRename, onRemove }: EmojiRowProps) {
  const { text, error, ...field } = useEmojiName(name, next => onRename(id, next))
  return (
    <Field invalid={error !== ''}>
      <MwRow gap={3} wrap={false}>
        <img src={url} alt="" draggable={false} {...stylex.props(styles.picture)} />
        <InputGroup className={stylex.props(styles.name).className}>
          <MwInputGroupAddon aria-hidden="true">:</MwInputGroupAddon>
          <MwInputGroupInput
            aria-label={`Name of the ${name} emoji`}
            maxLength={MAX_EMOJI_NAME_CHARS}
            autoComplete="off"
            spellCheck={false}
            value={text}
            onValueChange={(typed, { source }) => field.type(typed, source === 'agent')}
            onBlur={() => field.commit(text)}
            onKeyDown={event => {
              if (event.nativeEvent.isComposing) return
              if (event.key === 'Enter') field.commit(text)
              if (event.key !== 'Escape' || (text === name && !error)) return
              event.preventDefault() // the dialog stays open
              field.revert()
            }}
          />
          <MwInputGroupAddon align="inline-end" aria-hidden="true">
            :
          </MwInputGroupAddon>
        </InputGroup>
        <Button
          type="button"
          variant="outline"
          size="small"
          aria-label={`Remove ${name}`}
          data-agent-confirm={`Removes the ${name} emoji from this server`}
          onClick={() => onRemove(id, name)}
        >
          Remove
        </Button>
      </MwRow>
      {error && <MwFieldError role="alert">{error}</MwFieldError>}
    </Field>
  )
}

/** What is typed in place of the stored name, and what was wrong with it. */
function useEmojiName(stored: string, rename: (name: string) => Promise<unknown>) {
  const kept = { stored, text: stored, error: '' }
  const [state, setState] = useState(kept)
  if (state.stored !== stored) setState(kept)
  /** The name that is being saved: Enter and leaving the field both ask for it. */
  const saving = useRef<string>(undefined)

  async function commit(typed: string) {
    const next = typed.trim().toLowerCase()
    if (next === stored) return setState(kept)
    if (!isEmojiName(next)) return setState(current => ({ ...current, error: BAD_EMOJI_NAME }))
    if (saving.current === next) return
    saving.current = next
    const error = await rename(next).then(
      () => '',
      (failure: unknown) => failureMessage(failure, "Couldn't rename"),
    )
    if (saving.current === next) saving.current = undefined
    setState(current => (current.text.trim().toLowerCase() === next ? { ...current, error } : current))
  }
  return {
    text: state.text,
    error: state.error,
    commit: (typed: string) => void commit(typed),
    revert: () => setState(kept),
    type(typed: string, isDone: boolean) {
      setState(current => ({ ...current, text: typed, error: '' }))
      if (isDone) void commit(typed)
    },
  }
}

const styles = stylex.create({
  picture: { flexShrink: 0, height: '2rem', objectFit: 'contain', width: '2rem' },
  name: { flexGrow: 1 },
})
