import * as stylex from '@stylexjs/stylex'
import { SmallButton } from '#design/button/button.tsx'
import { InputGroup, MwInputGroupAddon, MwInputGroupInput } from '#design/fields/input-group.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { AutosaveField, AutosaveFieldError, AutosaveFieldInput } from '#src/forms/autosave-field.tsx'
import { BAD_EMOJI_NAME, isEmojiName, MAX_EMOJI_NAME_CHARS } from './emoji-name.ts'

export type EmojiRowProps = {
  readonly emoji: { readonly id: string; readonly name: string; readonly url: string }
  /** Fails with a sentence for the person. */
  readonly onRename: (id: string, name: string) => Promise<unknown>
  readonly onRemove: (id: string, name: string) => unknown
}

/** One emoji, with its name to change in place. */
export function EmojiRow({ emoji: { id, name, url }, onRename, onRemove }: EmojiRowProps) {
  const save = async (next: string) => {
    if (!isEmojiName(next)) throw new Error(BAD_EMOJI_NAME)
    await onRename(id, next)
  }
  return (
    <AutosaveField value={name} tidy={typed => typed.trim().toLowerCase()} onSave={save}>
      <MwRow gap={3} wrap={false}>
        <img src={url} alt="" draggable={false} {...stylex.props(styles.picture)} />
        <InputGroup className={stylex.props(styles.name).className}>
          <MwInputGroupAddon aria-hidden="true">:</MwInputGroupAddon>
          <AutosaveFieldInput
            as={MwInputGroupInput}
            aria-label={`Name of the ${name} emoji`}
            maxLength={MAX_EMOJI_NAME_CHARS}
            autoComplete="off"
            spellCheck={false}
          />
          <MwInputGroupAddon align="inline-end" aria-hidden="true">
            :
          </MwInputGroupAddon>
        </InputGroup>
        <SmallButton
          aria-label={`Remove ${name}`}
          data-agent-confirm={`Removes the ${name} emoji from this server`}
          onClick={() => onRemove(id, name)}
        >
          Remove
        </SmallButton>
      </MwRow>
      <AutosaveFieldError role="alert" />
    </AutosaveField>
  )
}

const styles = stylex.create({
  picture: { flexShrink: 0, height: '2rem', objectFit: 'contain', width: '2rem' },
  name: { flexGrow: 1 },
})
