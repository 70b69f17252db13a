import * as stylex from '@stylexjs/stylex'
import { type SubmitEvent, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'

const MAX_TITLE = 200

const styles = stylex.create({
  // With less room the search goes into the next line.
  form: { flexBasis: '18rem' },
})
const { className: form } = stylex.props(styles.form)

/** Adds a card by its title. One that couldn't be added comes back into the field. */
export function NewCardForm({ onAdd }: { readonly onAdd: (title: string) => Promise<boolean> }) {
  const [draft, setDraft] = useState('')
  const title = draft.trim()
  const submit = async (event: SubmitEvent) => {
    event.preventDefault()
    if (!title) return
    setDraft('')
    if (!(await onAdd(title))) setDraft(typed => typed || title)
  }
  return (
    <MwRow as="form" gap={2} wrap={false} grow className={form} onSubmit={event => void submit(event)}>
      <MwStack grow>
        <Input
          name="title"
          aria-label="New card title"
          placeholder="Add a card"
          maxLength={MAX_TITLE}
          value={draft}
          onValueChange={setDraft}
        />
      </MwStack>
      <Button type="submit" variant="outline" disabled={!title}>
        Add
      </Button>
    </MwRow>
  )
}
