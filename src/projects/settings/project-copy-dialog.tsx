import type { SubmitEvent } from 'react'
import { Field, MwFieldLabel } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { DialogHeading, MwDialogBody, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { MutedText } from '#design/type/text.tsx'
import { CancelButton } from '#src/forms/cancel-button.tsx'
import { SubmitButton } from '#src/forms/submit-button.tsx'
import { useBusy } from '#src/forms/use-busy.ts'
import { textIn } from '#src/host/drafts/drafts.ts'
import { takeAll, useText } from '#src/host/drafts/use-text.ts'
import { useIsShown } from '#src/lib/use-effects.ts'

const MAX_CHARS = { name: 100, description: 500 }

const kinds = {
  template: {
    id: 'save-template',
    title: 'Save as template',
    description: 'Anyone in this server can start new projects from this setup. Secrets aren’t included.',
    label: 'Template name',
    placeholder: 'Release workflow',
    action: 'Save template',
    busy: 'Saving…',
  },
  clone: {
    id: 'clone-project',
    title: 'Clone project',
    description: "Make a new copy of this project's setup without its secrets.",
    label: 'New project name',
    placeholder: 'Project copy',
    action: 'Clone project',
    busy: 'Cloning…',
  },
} as const

type ProjectCopyDialogProps = {
  readonly kind: keyof typeof kinds
  /** By which what was typed stays until the copy is there. */
  readonly projectId: string
  readonly initialName: string
  /** Answers whether there is a copy. A failure is shown as a notice. */
  readonly onSubmit: (copy: { readonly name: string; readonly description: string }) => Promise<boolean>
  /** For who has waited for it. */
  readonly onCopied: () => void
  readonly onClose: () => void
}

/** Asks what a copy of a project is called. */
export function ProjectCopyDialog(props: ProjectCopyDialogProps) {
  const { kind, projectId, initialName, onSubmit, onCopied, onClose } = props
  const words = kinds[kind]
  const name = useText(textIn(projectId, `${words.id}:name`), initialName)
  const description = useText(textIn(projectId, `${words.id}:description`))
  const isShown = useIsShown()
  const [isBusy, copy] = useBusy(async () => {
    const taken = takeAll([name, description])
    const isCopied = await onSubmit({ name: name.text.trim(), description: description.text.trim() })
    if (!isCopied) return taken.refused()
    taken.told()
    if (isShown()) onCopied()
  })
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (name.text.trim()) void copy()
  }
  return (
    <OpenDialog onClose={onClose} render={<form onSubmit={submit} />}>
      <DialogHeading title={words.title}>{words.description}</DialogHeading>
      <MwDialogBody>
        <Field disabled={isBusy}>
          <MwFieldLabel>{words.label}</MwFieldLabel>
          <Input
            id={`${words.id}-name`}
            autoFocus
            maxLength={MAX_CHARS.name}
            placeholder={words.placeholder}
            value={name.shown}
            onValueChange={name.write}
          />
        </Field>
        {kind === 'template' && (
          <Field disabled={isBusy}>
            <MwFieldLabel>
              Description <MutedText>(optional)</MutedText>
            </MwFieldLabel>
            <Textarea
              id={`${words.id}-description`}
              rows={3}
              maxLength={MAX_CHARS.description}
              placeholder="What this setup is for."
              value={description.shown}
              onValueChange={description.write}
            />
          </Field>
        )}
      </MwDialogBody>
      <MwDialogFooter>
        <CancelButton busy={isBusy} variant="ghost" onClick={onClose} />
        <SubmitButton busy={isBusy} disabled={!name.shown.trim()}>
          {isBusy ? words.busy : words.action}
        </SubmitButton>
      </MwDialogFooter>
    </OpenDialog>
  )
}
