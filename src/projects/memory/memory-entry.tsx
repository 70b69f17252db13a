import { Button } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwSelectContent, MwSelectItem, MwSelectTrigger } from '#design/choices/select.tsx'
import { MwFieldLabel } from '#design/fields/field.tsx'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { LoadFailedInline } from '#design/states/load-failed.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { Meta, Text } from '#design/type/text.tsx'
import { Time } from '#design/type/time.tsx'
import type { Lookups } from '#modules/card/history-line.ts'
import { type Entry, memoryKinds } from '#modules/memory/data.ts'
import { memoryRecords } from '#modules/memory/records.ts'
import { AutosaveFieldSelect } from '#src/forms/autosave-field-select.tsx'
import {
  AutosaveField,
  AutosaveFieldError,
  AutosaveFieldInput,
  AutosaveFieldTextarea,
} from '#src/forms/autosave-field.tsx'
import { useToday } from '#src/lib/time/clock.ts'
import { formatWhen } from '#src/lib/time/format-when.ts'
import { isOvertaken } from '#src/records/record-errors.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { useRows } from '#src/records/use-rows.ts'
import { textIn } from '#src/host/drafts/drafts.ts'
import { ConfirmAction } from '../rows/confirm-action.tsx'
import { authorOf } from './memory-index.tsx'
import { type EntryFields, isMemoryKind, memoryKindLabels } from './memory-words.ts'

type MemoryEntryViewProps = {
  readonly placeId: string
  readonly name: string
  readonly lookups: Lookups
  readonly onBack: () => void
  /** An entry goes at once, and its editor with it. So the failure is kept by whoever shows it. */
  readonly onRemove: () => void
  readonly removeFailed: boolean
  readonly isRemoving: boolean
}

/** One entry, which can be changed. */
export function MemoryEntryView(props: MemoryEntryViewProps) {
  const { placeId, name, onBack, isRemoving } = props
  const { collections } = useRecords(memoryRecords)
  const { status, data } = useRows(collections.Entry, { placeId, name })
  const [entry] = data
  if (entry) return <MemoryEntryEditor key={name} {...props} entry={entry} />
  if (status === 'error') return <LoadFailedInline what="this entry" onRetry={() => collections.Entry.restart()} />
  if (status === 'loading' || isRemoving) return <Skeleton variant="card" />
  return (
    <EmptyState
      icon="notes"
      title="This entry is gone"
      description="It was removed, or it never was here."
      action={
        <Button size="small" onClick={onBack}>
          All memory
        </Button>
      }
    />
  )
}

function MemoryEntryEditor(props: MemoryEntryViewProps & { readonly entry: Entry }) {
  const { placeId, entry, lookups, onBack, onRemove, removeFailed } = props
  const { name, description, type, text, updatedAt } = entry
  const now = useToday()
  const save = useSaveEntry(entry)
  const placeOf = (field: string) => `${entryPlace(placeId, name)}:${field}`
  const { label, full, dateTime } = formatWhen(updatedAt, now)
  return (
    <MwStack gap={4}>
      <MwRow gap={2} wrap={false}>
        <IconButton icon="arrowLeft" aria-label="All memory" title="All memory" onClick={onBack} />
        <MwHeading level="h3">{name}</MwHeading>
      </MwRow>
      <Meta>
        Changed{' '}
        <Time dateTime={dateTime} title={full}>
          {label}
        </Time>{' '}
        by {authorOf(entry, lookups)}
      </Meta>
      <AutosaveField
        required
        place={placeOf('description')}
        value={description}
        onSave={value => save({ description: value })}
      >
        <MwFieldLabel>Description</MwFieldLabel>
        <AutosaveFieldInput name="description" />
        <AutosaveFieldError />
      </AutosaveField>
      <AutosaveField<string> value={type} onSave={value => save({ type: checkedKind(value) })}>
        <MwFieldLabel>Type</MwFieldLabel>
        <AutosaveFieldSelect>
          <MwSelectTrigger aria-label="Type" />
          <MwSelectContent>{kindItems}</MwSelectContent>
        </AutosaveFieldSelect>
        <AutosaveFieldError />
      </AutosaveField>
      <AutosaveField required place={placeOf('text')} value={text} onSave={value => save({ text: value })}>
        <MwFieldLabel>What’s remembered</MwFieldLabel>
        <AutosaveFieldTextarea name="text" rows={6} />
        <AutosaveFieldError />
      </AutosaveField>
      <MwRow gap={2}>
        <ConfirmAction
          label="Remove"
          title={`Remove “${name}”?`}
          description="Later sessions in this place won’t find it. This can’t be undone."
          action="Remove"
          triggerVariant="ghost"
          onConfirm={onRemove}
        />
        {removeFailed && <Text role="alert">Couldn’t remove it. Try again in a moment.</Text>}
      </MwRow>
    </MwStack>
  )
}

export const kindItems = memoryKinds.map(kind => (
  <MwSelectItem key={kind} value={kind}>
    {memoryKindLabels[kind]}
  </MwSelectItem>
))

function checkedKind(value: string) {
  if (isMemoryKind(value)) return value
  throw new Error('Pick one of the types')
}

/** Where what is written about an entry is kept. */
export const entryPlace = (placeId: string, name: string) => textIn(placeId, `memory:${placeId}:${name}`)

/** A write takes the whole entry. */
function useSaveEntry(entry: Entry) {
  const { commands } = useRecords(memoryRecords)
  const { placeId, name, description, type, text } = entry
  return async (fields: Partial<EntryFields>): Promise<void> => {
    const input = { placeId, name, description, type, text, ...fields }
    const settled = await commands.write(input, { direct: true, replaces: entry }).result
    if (settled.ok) return
    throw isOvertaken(settled.error) ? settled.error : new Error('Couldn’t save. Try again in a moment.')
  }
}
