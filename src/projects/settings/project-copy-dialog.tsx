import { type SubmitEvent, useState } from 'react'
import { Field, MwFieldLabel } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import {
  MwDialogBody,
  MwDialogDescription,
  MwDialogFooter,
  MwDialogHeader,
  MwDialogTitle,
} from '#design/overlays/dialog-parts.tsx'
import { MwDialogContent } from '#design/overlays/dialog.tsx'
import { Text } from '#design/type/text.tsx'
import { DialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { CancelButton } from '#src/forms/cancel-button.tsx'
import { SubmitButton } from '#src/forms/submit-button.tsx'
import { useBusy } from '#src/forms/use-busy.ts'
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
  readonly initialName: string
  /** Answers whether there is a copy. A failure is shown as a notice. */
  readonly onSubmit: (copy: { readonly name: string; readonly description: string }) => Promise<boolean>
  /** For who has waited for it. */
  readonly onCopied: () => void
  readonly onClose: () => void
}

/** Asks what a copy of a project is called. */
export function ProjectCopyDialog({ kind, initialName, onSubmit, onCopied, onClose }: ProjectCopyDialogProps) {
  const words = kinds[kind]
  const [name, setName] = useState(initialName)
  const [description, setDescription] = useState('')
  const isShown = useIsShown()
  const [isBusy, copy] = useBusy(async () => {
    const isCopied = await onSubmit({ name: name.trim(), description: description.trim() })
    if (isCopied && isShown()) onCopied()
  })
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (name.trim()) void copy()
  }
  return (
    <DialogRoot open onOpenChange={open => !open && onClose()}>
      <MwDialogContent render={<form onSubmit={submit} />}>
        <MwDialogHeader>
          <MwDialogTitle>{words.title}</MwDialogTitle>
          <MwDialogDescription>{words.description}</MwDialogDescription>
        </MwDialogHeader>
        <MwDialogBody>
          <Field disabled={isBusy}>
            <MwFieldLabel>{words.label}</MwFieldLabel>
            <Input
              id={`${words.id}-name`}
              autoFocus
              maxLength={MAX_CHARS.name}
              placeholder={words.placeholder}
              value={name}
              onValueChange={setName}
            />
          </Field>
          {kind === 'template' && (
            <Field disabled={isBusy}>
              <MwFieldLabel>
                Description <Text muted>(optional)</Text>
              </MwFieldLabel>
              <Textarea
                id={`${words.id}-description`}
                rows={3}
                maxLength={MAX_CHARS.description}
                placeholder="What this setup is for."
                value={description}
                onValueChange={setDescription}
              />
            </Field>
          )}
        </MwDialogBody>
        <MwDialogFooter>
          <CancelButton busy={isBusy} variant="ghost" onClick={onClose} />
          <SubmitButton busy={isBusy} disabled={!name.trim()}>
            {isBusy ? words.busy : words.action}
          </SubmitButton>
        </MwDialogFooter>
      </MwDialogContent>
    </DialogRoot>
  )
}
