import * as stylex from '@stylexjs/stylex'
import type { SubmitEvent } from 'react'
import { OutlineButton } from '#design/button/button.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { TextPlace } from '#src/host/drafts/drafts.ts'
import { useText } from '#src/host/drafts/use-text.ts'
import { useIsShown } from '#src/lib/use-effects.ts'

const MAX_TITLE = 200

const styles = stylex.create({
  // With less room the search goes into the next line.
  form: { flexBasis: '18rem' },
})

type NewCardFormProps = {
  readonly place: TextPlace
  readonly canEdit: boolean
  readonly onAdd: (title: string, requestId: string) => Promise<boolean>
}

/**
 * Adds a card by its title. One that couldn't be added comes back into the field. Whoever may add none any more still gets
 * at what they were writing.
 */
export function NewCardForm({ place, canEdit, onAdd }: NewCardFormProps) {
  const { text, write, take } = useText(place)
  const title = text.trim()
  const isShown = useIsShown()
  const submit = async (event: SubmitEvent) => {
    event.preventDefault()
    if (!title) return
    const taken = take()
    if (await onAdd(title, taken.id)) return taken.told()
    taken.refused()
    if (!isShown()) defaultToaster.error({ title: `Couldn’t add “${title}”`, description: 'Its title is kept.' })
  }
  if (!canEdit && !title) return null
  return (
    <MwRow as="form" gap={2} wrap={false} grow {...stylex.props(styles.form)} onSubmit={event => void submit(event)}>
      <MwStack grow>
        <Input
          name="title"
          aria-label="New card title"
          placeholder="Add a card"
          maxLength={MAX_TITLE}
          readOnly={!canEdit}
          value={text}
          onValueChange={write}
        />
      </MwStack>
      <OutlineButton type="submit" disabled={!title || !canEdit}>
        Add
      </OutlineButton>
    </MwRow>
  )
}
