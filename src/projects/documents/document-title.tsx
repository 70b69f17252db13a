import { MwHeading } from '#design/type/heading.tsx'
import type { Output } from '#modules/output/data.ts'
import { outputRecords } from '#modules/output/records.ts'
import { AutosaveField, AutosaveFieldError, AutosaveFieldInput } from '#src/forms/autosave-field.tsx'
import { textIn } from '#src/host/drafts/drafts.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { isOvertaken } from '#src/records/record-errors.ts'

const MAX_TITLE = 200

/** A heading that can be typed over. */
export function DocumentTitle({ record, canEdit }: { readonly record: Output; readonly canEdit: boolean }) {
  const { update } = useRecords(outputRecords).commands
  const { projectId, id, title } = record
  if (!canEdit) return <MwHeading level="h3">{title}</MwHeading>

  const save = async (next: string) => {
    const input = { projectId, id, title: next, source: 'live' } as const
    const settled = await update(input, { direct: true, replaces: record }).result
    if (settled.ok) return
    throw isOvertaken(settled.error) ? settled.error : new Error('Couldn’t rename this document.')
  }
  return (
    <AutosaveField required value={title} place={textIn(projectId, `document-title:${id}`)} onSave={save}>
      <MwHeading level="h3">
        <AutosaveFieldInput variant="plain" aria-label="Document title" maxLength={MAX_TITLE} />
      </MwHeading>
      <AutosaveFieldError role="alert" />
    </AutosaveField>
  )
}
