import { type SubmitEvent, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwSegmentedControlItem, SegmentedControl } from '#design/choices/segmented-control.tsx'
import { LabelledField } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { DialogHeading, MwDialogBody, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { Dialog } from '#design/overlays/dialog.tsx'
import type { Output } from '#modules/output/data.ts'
import { outputRecords } from '#modules/output/records.ts'
import { DialogForm } from '#src/forms/dialog-form.tsx'
import { CancelButton } from '#src/forms/cancel-button.tsx'
import { useBusy } from '#src/forms/use-busy.ts'
import { useFormError } from '#src/forms/use-form-error.ts'
import { arriveAt } from '#src/host/arrival.ts'
import { textIn } from '#src/host/drafts/drafts.ts'
import { takeAll, useText } from '#src/host/drafts/use-text.ts'
import { useKeyed } from '#src/lib/kept-keys.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import { useRecords } from '#src/records/records-binding.tsx'

type NewDocumentDialogProps = {
  readonly projectId: string
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  readonly onCreated: (output: Output) => void
}

const kinds = {
  doc: { label: 'Live doc (Markdown)', title: 'Architecture notes', content: '# Overview\n' },
  page: { label: 'Interactive page (HTML)', title: 'Status dashboard', content: '<h1>Hello</h1>' },
}

/** Makes a doc or a page. What was typed stays until it is there. */
export function NewDocumentDialog({ projectId, open, onOpenChange, onCreated }: NewDocumentDialogProps) {
  const { commands } = useRecords(outputRecords)
  const keyed = useKeyed()
  const [kind, setKind] = useState<keyof typeof kinds>('doc')
  const title = useText(textIn(projectId, `new-document:${projectId}:title`))
  const content = useText(textIn(projectId, `new-document:${projectId}:content`))
  const [error, setError] = useFormError(open)

  const [isCreating, create] = useBusy(async () => {
    const name = title.text.trim()
    if (!name) return setError('Give the document a title.')
    setError('')
    const text = content.text.trim() ? content.text : firstContent(kind, name)
    const taken = takeAll([title, content])
    const document = { projectId, kind, title: name, content: text, summary: 'Created' }
    const attach = (requestId: string) => commands.attach(document, { direct: true, requestId }).settled
    const creating = keyed('attach', attach, { sent: document })
    if (kind === 'doc') arriveAt(creating.then(({ id }) => textIn(projectId, id)))
    const made = await waitHere(creating).catch(() => undefined)
    if (!made) {
      taken.refused()
      return setError('Couldn’t create this document. Try again.')
    }
    taken.told()
    if (!made.isHere) return
    onOpenChange(false)
    onCreated(made.answer)
  })
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    void create()
  }
  return (
    <Dialog open={open} onOpenChange={isOpen => onOpenChange(isOpen)} initialFocus="[name=title]" data-follow-ignore="">
      <DialogForm onSubmit={submit}>
        <DialogHeading title="New document">
          Create a live collaborative Markdown doc or an interactive HTML page.
        </DialogHeading>
        <MwDialogBody>
          <FailureCallout title="Couldn’t create document">{error}</FailureCallout>
          <SegmentedControl
            aria-label="Kind"
            value={kind}
            onValueChange={value => setKind(value === 'page' ? 'page' : 'doc')}
          >
            <MwSegmentedControlItem value="doc">{kinds.doc.label}</MwSegmentedControlItem>
            <MwSegmentedControlItem value="page">{kinds.page.label}</MwSegmentedControlItem>
          </SegmentedControl>
          <LabelledField label="Title">
            <Input
              name="title"
              maxLength={MAX_TITLE}
              placeholder={kinds[kind].title}
              readOnly={isCreating}
              value={title.shown}
              onValueChange={title.write}
            />
          </LabelledField>
          <LabelledField label="Starting content (optional)">
            <Textarea
              name="content"
              rows={5}
              placeholder={kinds[kind].content}
              readOnly={isCreating}
              value={content.shown}
              onValueChange={content.write}
            />
          </LabelledField>
        </MwDialogBody>
        <MwDialogFooter>
          <CancelButton busy={isCreating} onClick={() => onOpenChange(false)} />
          <Button type="submit" disabled={isCreating}>
            {isCreating ? 'Creating…' : 'Create'}
          </Button>
        </MwDialogFooter>
      </DialogForm>
    </Dialog>
  )
}

const MAX_TITLE = 200
const ENTITIES: Readonly<Record<string, string>> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' }

const firstContent = (kind: keyof typeof kinds, title: string) =>
  kind === 'doc' ? `# ${title}\n` : `<h1>${title.replace(/[&<>]/g, letter => ENTITIES[letter] ?? letter)}</h1>\n`
