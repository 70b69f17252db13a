import { type SubmitEvent, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { Input } from '#design/fields/input.tsx'
import { Badge } from '#design/indicators/badge.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { DialogHeading, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { useBusy } from '#src/forms/use-busy.ts'

type DialogProps = {
  readonly tags: readonly string[]
  readonly max: number
  readonly maxLength: number
  /** Says what went wrong, and throws: the dialog stays then. */
  readonly onSave: (tags: readonly string[]) => Promise<unknown>
  readonly onClose: () => void
}

/** Lets an admin choose what a forum's posts can be tagged with. */
export function ForumTagsDialog({ tags: saved, max, maxLength, onSave, onClose }: DialogProps) {
  // Only these are saved: somebody else may change the others meanwhile.
  const [added, setAdded] = useState<readonly string[]>([])
  const [removed, setRemoved] = useState<readonly string[]>([])
  const tags = [...saved.filter(tag => !removed.includes(tag)), ...added.filter(tag => !saved.includes(tag))]
  const [text, setText] = useState('')
  const isFull = tags.length >= max
  const typed = text.trim()
  const isNew = typed !== '' && !isFull && !tags.includes(typed)
  const [isBusy, save] = useBusy(async () => {
    try {
      await onSave(isNew ? [...tags, typed] : tags) // it is meant, also without "Add"
    } catch {
      return
    }
    onClose()
  })
  const add = (event: SubmitEvent) => {
    event.preventDefault()
    if (isNew) {
      setAdded([...added, typed])
      setRemoved(removed.filter(other => other !== typed))
    }
    setText('')
  }
  return (
    <OpenDialog onClose={onClose}>
      <DialogHeading title="Forum tags">
        Posts pick up to a few of these, and everyone can filter by them. Up to {max}.
      </DialogHeading>
      <MwRow as="form" gap={2} wrap={false} onSubmit={add}>
        <Input
          aria-label="New tag"
          placeholder="Add a tag"
          maxLength={maxLength}
          disabled={isFull}
          value={text}
          onValueChange={setText}
        />
        <Button type="submit" variant="secondary" disabled={isFull || !typed}>
          Add
        </Button>
      </MwRow>
      {tags.length > 0 ? (
        <MwRow gap={1}>
          {tags.map(tag => (
            <Badge key={tag}>
              {tag}
              <IconButton
                icon="close"
                iconSize="small"
                tone="muted"
                size="icon-extra-small"
                aria-label={`Remove ${tag}`}
                onClick={() => {
                  setAdded(added.filter(other => other !== tag))
                  setRemoved([...removed, tag])
                }}
              />
            </Badge>
          ))}
        </MwRow>
      ) : (
        <EmptyState icon="tag" title="No tags yet." />
      )}
      <MwDialogFooter>
        <Button disabled={isBusy} aria-busy={isBusy} onClick={() => void save()}>
          <MwButtonSpinner />
          Save
        </Button>
      </MwDialogFooter>
    </OpenDialog>
  )
}
